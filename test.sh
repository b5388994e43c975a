#!/bin/bash
# Installs what is missing, builds, and runs every test: on the release build, then with the address and
# undefined-behaviour checkers.
set -euo pipefail
cd "$(dirname "$0")"
. cmake/machine.sh

need_build_tools
for preset in release sanitize; do
  echo "== $preset"
  build $preset
  ctest --test-dir build/$preset -j "$(nproc)" --output-on-failure --no-tests=error
done
