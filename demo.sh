#!/bin/bash
# Installs what is missing, builds, and shows the library at work: one scene after another.
#
# A scene is a class demo/Scene*.java with a main method; they run in the order of their names. Each runs in a folder
# of its own, build/demo/SceneName, emptied before, and leaves its pictures there. Host.load() loads the library; the
# programs of tools/ are built and lie in the folder that the property orbe.tools names, the sources of the checkout in
# the one that orbe.source names. Language databases of real size lie in the folder that orbe.databases names.
#
# usage: demo.sh [SCENE...]     without a name: all of them
set -euo pipefail
cd "$(dirname "$0")"
. cmake/machine.sh

need_build_tools
build release -- jni_orbeime orbe_java_classes tools/all

. cmake/databases.sh

[ $# -gt 0 ] || set -- $(cd demo && ls Scene*.java | sed 's/\.java$//')
for scene in "$@"; do in_java "demo/$scene" "$scene"; done
pictures=$(find build/demo -name '*.png' | sort)
[ -z "$pictures" ] || printf '\nPictures:\n%s\n' "$pictures"
