#!/bin/bash
# Includes lead down. A CMakeLists.txt names the rooms or folders below it from the ground up: each uses itself and those
# before it, never the way back up.
# usage: rooms.sh SOURCES
set -euo pipefail
cd "$1"
up=0
for list in $(find base platform engine handwriting beautify bridge -name CMakeLists.txt); do
  folder=$(dirname "$list")
  read -ra rooms <<< "$(tr '\n' ' ' < "$list" | sed -n 's/.* ROOMS \([^)]*\)).*/\1/p')"
  [ ${#rooms[@]} -gt 0 ] || mapfile -t rooms < <(sed -n 's/^add_subdirectory(\(.*\))$/\1/p' "$list")
  for ((i = 0; i < ${#rooms[@]}; i++)); do
    [ -d "$folder/${rooms[i]}" ] || { echo "$folder has no room ${rooms[i]}"; up=1; continue; }
    above=$(IFS='|' && echo "${rooms[*]:i + 1}")
    ! grep -rHnE "#include \"$folder/([^/]*\"|($above)/)" "$folder/${rooms[i]}" || up=1
  done
done
exit $up
