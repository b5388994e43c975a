#!/bin/bash
# Measures what people get right, as the benchmarks beside it measure what they wait for. Each line of the table is a
# thing that they do, and in how many of 100 cases it comes out as they mean it. All follows from fixed seeds: a figure
# changes with a rule or with a database, and with nothing else.
#
# bench/accuracy.txt keeps the last table, so `git diff` shows what a change does. Printed in brackets is what it said
# before.
#
# usage: bench/accuracy.sh [AREA...]     of english, korean, drawn, chinese and ink; without one: all of them
#
# The variable ORBE_LIBRARY may name another library to measure, for which nothing is kept.
set -euo pipefail
cd "$(dirname "$0")/.."
. cmake/machine.sh

need_build_tools
build release -- jni_orbeime orbe_java_classes tools/all
. cmake/databases.sh

areas=(english korean drawn chinese ink)
parts=4  # processes an area
kept=bench/accuracy.txt
[ $# -gt 0 ] || set -- "${areas[@]}"

rm -rf build/accuracy
mkdir -p build/accuracy
running=()
for area in "$@"; do
  for ((part = 0; part < parts; ++part)); do
    in_java "accuracy/$area$part" "${area^}" "$part" "$parts" > "build/accuracy/$area$part.txt" &
    running+=($!)
  done
done
for process in "${running[@]}"; do wait "$process"; done

new=build/accuracy/table.txt
for area in "${areas[@]}"; do
  if [ -e "build/accuracy/${area}0.txt" ]; then
    sort -n "build/accuracy/$area"?.txt | sed "s/^[0-9]*/$(printf %-7s "$area")/"
  else
    grep "^$area " $kept || true
  fi
done > $new
awk 'FILENAME == ARGV[1] { figure = $NF; sub(/ *[^ ]*$/, ""); was[$0] = figure; next }
  { line = $0; figure = $NF; sub(/ *[^ ]*$/, ""); print line ($0 in was && was[$0] != figure ? "  (" was[$0] ")" : "") }' \
  $kept <(grep -E "^($(IFS='|'; echo "$*")) " $new)
[ -n "${ORBE_LIBRARY:-}" ] || cp $new $kept
