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

mkdir -p build/databases
# words LANGUAGE [THING PACKAGE ...]: $words becomes the list that the network has; without it, the checkout's small one.
# The things are what else the list is made of.
words() {
  words=build/databases/$1_words.txt
  [ -s "$words" ] || {
    (need npm npm node nodejs "${@:2}") && npm_config_fetch_retries=0 "tools/get_$1_words.sh" "$words"
  } || {
    words=tools/$1_words.txt
    echo "no $1 word list from the network: the small one serves"
  }
}
# make_database LIST OUT MAKER [ARGUMENT...]: again when the list or its maker has changed.
make_database() {
  local compiled=build/release/tools/CMakeFiles/$3.dir/$3.cpp.o  # newer also when only a header has changed
  [ "$2" -nt "$1" ] && [ "$2" -nt "$compiled" ] || "build/release/tools/$3" "$1" "$2" "${@:4}"
}
# database LANGUAGE MAKER [MOST [NUMBER]]
database() {
  words "$1"
  make_database "$words" "build/databases/$1${4:+_$4}.ldb" "${@:2}"
}
database english make_language_database 50000

# The Chinese database also says how characters are written, and has English words. Rare places are a category. All of
# them are under CC-BY-SA, as the list of words is (tools/get_chinese_words.sh).
chinese=build/databases/chinese characters=build/databases/chinese_characters.txt
if [ ! -s $chinese.txt ]; then
  english=$words
  words chinese tslminfo sunpinyin-utils /usr/lib/*/sunpinyin/data/lm_sc.t3g sunpinyin-data
  (need bzip2 bzip2 node nodejs) && tools/get_chinese_characters.sh "$words" $characters ||
    cp tools/chinese_characters.txt $characters
  {
    cat "$words" $characters
    awk '/^[a-z]|^I$/ && ++n <= 3000 { print $1, int(100000 / n) + 1 }' "$english"
  } > $chinese.txt
fi
make_database $chinese.txt $chinese.ldb make_chinese_database
make_database $chinese.txt ${chinese}_places.ldb make_chinese_database 100000 225 300
# The rest is rarely drawn over the keyboard, and would make the search slow.
make_database $chinese.txt ${chinese}_spellings.ldb make_spelling_database 60000

for number in 274 1810; do database korean make_language_database 200000 $number; done

[ -s build/databases/book.txt ] || tools/get_book.sh build/databases/book.txt || {
  cp README.md build/databases/book.txt
  echo "no book from the network: the readme serves"
}

# Written English is learnt from fonts that the network has.
fonts=build/databases/fonts written=build/databases/written_english.dat
if [ -s $fonts/EMSAllure.svg ] || npm_config_fetch_retries=0 tools/get_pen_fonts.sh $fonts; then
  words=build/databases/english_words.txt
  [ -s $words ] || words=tools/english_words.txt
  [ -s $written ] || build/release/tools/train_european $fonts $words $written 5000 3000
fi

java=$(dirname "$(readlink -f "$(command -v javac)")")/java
[ $# -gt 0 ] || set -- $(cd demo && ls Scene*.java | sed 's/\.java$//')
for scene in "$@"; do
  tests/host/run.sh "$PWD/build/demo/$scene" "$java" -Djava.awt.headless=true -Dfile.encoding=UTF-8 \
    -Dorbe.library="$PWD/build/release/libjni_orbeime.so" -Dorbe.tools="$PWD/build/release/tools" \
    -Dorbe.source="$PWD" -Dorbe.databases="$PWD/build/databases" -cp "$PWD/build/release/java_classes" "$scene"
done
pictures=$(find build/demo -name '*.png' | sort)
[ -z "$pictures" ] || printf '\nPictures:\n%s\n' "$pictures"
