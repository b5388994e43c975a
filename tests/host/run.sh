#!/bin/sh
# Runs a command in a folder of its own, emptied first; the phone's absolute paths lie in "device" below it, where the
# application has its data folder. Files are named in UTF-8, as on the phone.
# usage: run.sh FOLDER COMMAND [ARGUMENT...]
set -e
folder=$1
shift
rm -rf "$folder"
mkdir -p "$folder/device/data/data/com.varnok.inputmethod"
cd "$folder"
ORBE_DEVICE_ROOT=$folder/device LC_ALL=C.UTF-8 exec "$@"
