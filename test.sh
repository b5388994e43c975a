#!/bin/bash
# Installs what is missing, builds, and runs every test: on the release build, then with the address and
# undefined-behaviour checkers.
#
# usage: test.sh [PRESET...]     with a name: on the builds of CMakePresets.json that are named
set -euo pipefail
cd "$(dirname "$0")"
. cmake/machine.sh

need_build_tools
[ $# -gt 0 ] || set -- release sanitize
for preset in "$@"; do
  echo "== $preset"
  build $preset
  ctest --test-dir build/$preset -j "$(nproc)" --output-on-failure --no-tests=error
done
