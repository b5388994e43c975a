#!/bin/sh
# The library shows nothing but what Java binds by name, and leaves nothing to do for the end of the process, where other
# threads may still call.
# usage: exports.sh LIBRARY
set -e
symbols=$(nm -D --defined-only "$1" | awk '{ print $3 }')
others=$(echo "$symbols" | grep -v -x -E 'JNI_OnLoad|Java_com_varnok_inputmethod_\w+' || true)
[ -z "$others" ] || { echo "also exported: $others"; exit 1; }
count=$(echo "$symbols" | wc -l)
[ "$count" -eq 13 ] || { echo "$count functions are exported, not 13: $symbols"; exit 1; }
! nm -D --undefined-only "$1" | grep atexit || { echo "variables are destroyed: see bridge/files/lasting.h"; exit 1; }
