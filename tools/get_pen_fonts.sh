#!/bin/sh
# Fetches fonts whose letters are single lines, as a pen draws them, for train_european and write_text.
#
#   tools/get_pen_fonts.sh FOLDER
#
# They come from the npm package hersheytext. Those named EMS are under the SIL Open Font License.
set -eu
mkdir -p "$1"
out=$(realpath "$1")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
npm pack --silent hersheytext@2.0.0 >/dev/null
tar xf hersheytext-2.0.0.tgz
cp package/svg_fonts/EMS*.svg "$out"
