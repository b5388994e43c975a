# Makes language databases of real size in build/databases, for the demo and for bench/accuracy.sh, which source this at
# the root after a build of the tools; then Java can use them.

mkdir -p build/databases
# words LANGUAGE [THING PACKAGE ...]: $words becomes the list that the network has, fetched again when its script has
# changed; without the network, the one from before or the checkout's small one. The things are what else it is made of.
words() {
  words=build/databases/$1_words.txt
  [ "$words" -nt "tools/get_$1_words.sh" ] || {
    (need npm npm node nodejs "${@:2}") && npm_config_fetch_retries=0 "tools/get_$1_words.sh" "$words"
  } || {
    [ -s "$words" ] || words=tools/$1_words.txt
    echo "no $1 word list from the network: $words serves"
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
english=$words
words chinese tslminfo sunpinyin-utils /usr/lib/*/sunpinyin/data/lm_sc.t3g sunpinyin-data
if [ ! $characters -nt "$words" ] || [ ! $characters -nt tools/get_chinese_characters.sh ]; then
  (need bzip2 bzip2 node nodejs) && tools/get_chinese_characters.sh "$words" $characters ||
    [ -s $characters ] || characters=tools/chinese_characters.txt
fi
if [ ! $chinese.txt -nt "$words" ] || [ ! $chinese.txt -nt $characters ] || [ ! $chinese.txt -nt "$english" ]; then
  {
    cat "$words" $characters
    awk 'NF == 1 && /^[a-z]|^I$/ && ++n <= 3000 { print $1, int(100000 / n) + 1 }' "$english"
  } > $chinese.txt
fi
make_database $chinese.txt $chinese.ldb make_chinese_database
make_database $chinese.txt ${chinese}_places.ldb make_chinese_database 100000 225 300
# The rest is rarely drawn over the keyboard, and would make the search slow.
make_database $chinese.txt ${chinese}_spellings.ldb make_spelling_database 60000

for number in 274 1810; do database korean make_language_database 200000 $number; done

book=build/databases/book.txt
[ $book -nt tools/get_book.sh ] || tools/get_book.sh $book || echo "no book from the network"

# Written English is learnt from fonts that the network has.
fonts=build/databases/fonts written=build/databases/written_english.dat
if [ -s $fonts/EMSAllure.svg ] || npm_config_fetch_retries=0 tools/get_pen_fonts.sh $fonts; then
  [ $written -nt "$english" ] || build/release/tools/train_european $fonts "$english" $written 5000 3000
fi

# in_java FOLDER CLASS [ARGUMENT...]: runs a class in a folder below build/, emptied before. Its properties say where
# the library is, the programs of tools/, the sources of the checkout and the databases.
java=$(dirname "$(readlink -f "$(command -v javac)")")/java
in_java() {
  tests/host/run.sh "$PWD/build/$1" "$java" -Djava.awt.headless=true -Dfile.encoding=UTF-8 \
    -Dorbe.library="${ORBE_LIBRARY:-$PWD/build/release/libjni_orbeime.so}" -Dorbe.tools="$PWD/build/release/tools" \
    -Dorbe.source="$PWD" -Dorbe.databases="$PWD/build/databases" -cp "$PWD/build/release/java_classes" "${@:2}"
}
