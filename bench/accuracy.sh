#!/bin/bash
# Measures what people get right, as the benchmarks beside it measure what they wait for. A line of the table says in
# how many of 100 cases something comes out as it was meant. All follows from fixed seeds: a figure changes with a rule
# or with a database, and with nothing else.
#
# bench/accuracy.txt keeps the last table, so that a change of a rule shows in `git diff`. What a figure was before is
# printed behind it, in brackets.
#
# usage: bench/accuracy.sh [AREA...]     of english, chosen, german, korean, drawn, chinese, ink and calligraphy;
#                                        without one: all
#
# ORBE_LIBRARY may name another library to measure. Then nothing is kept.
set -euo pipefail
[ -z "${ORBE_LIBRARY:-}" ] || ORBE_LIBRARY=$(realpath -e "$ORBE_LIBRARY")
cd "$(dirname "$0")/.."
areas=(english chosen german korean drawn chinese ink calligraphy)
[ $# -gt 0 ] || set -- "${areas[@]}"
for area in "$@"; do
  [[ " ${areas[*]} " == *" $area "* ]] || { echo "no area $area, but ${areas[*]}" >&2; exit 1; }
done
. cmake/machine.sh

need_build_tools
build release -- jni_orbeime orbe_java_classes tools/all
. cmake/databases.sh
for file in {english,korean,chinese}_words.txt book.txt written_english.dat; do
  [ -s build/databases/$file ] || { echo "build/databases/$file needs the network" >&2; exit 1; }
done

parts=4  # processes an area
kept=bench/accuracy.txt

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
  # The figures keep their column behind a long name.
  if [ -e "build/accuracy/${area}0.txt" ]; then
    sort -n "build/accuracy/$area"?.txt | sed "s/^[0-9]*/$(printf %-7s "$area")/; s/^\(.\{86\}\) *\(.\{5\}\)$/\1\2/" |
      tee -a build/accuracy/measured.txt
  else
    grep "^$area " $kept || true
  fi
done > $new
awk '{ figure = $NF; sub(/ *[^ ]*$/, "") }
  FILENAME == ARGV[1] { kept[$0] = figure; next }
  { printf "%-86s%5s%s\n", $0, figure, $0 in kept && kept[$0] != figure ? "  (" kept[$0] ")" : "" }' \
  $kept build/accuracy/measured.txt
[ -n "${ORBE_LIBRARY:-}" ] || cp $new $kept
