#!/bin/sh
# The library shows nothing but what Java binds by name.
# usage: exports.sh LIBRARY
set -e
symbols=$(nm -D --defined-only "$1" | awk '{ print $3 }')
others=$(echo "$symbols" | grep -v -x -E 'JNI_OnLoad|Java_com_varnok_inputmethod_\w+' || true)
[ -z "$others" ] || { echo "also exported: $others"; exit 1; }
count=$(echo "$symbols" | wc -l)
[ "$count" -eq 13 ] || { echo "$count functions are exported, not 13: $symbols"; exit 1; }
