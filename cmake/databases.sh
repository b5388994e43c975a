# Makes language databases of real size in build/databases, for the demo and for bench/accuracy.sh, which source this at
# the root after a build of the tools; then Java can use them.

mkdir -p build/databases
echo 'Acquire::Retries "0";' > build/databases/apt.conf
export APT_CONFIG=$PWD/build/databases/apt.conf npm_config_fetch_retries=0  # without the network nobody waits long

# newer FILE OTHER...: than each of them.
newer() {
  local other
  for other in "${@:2}"; do [ "$1" -nt "$other" ] || return 1; done
}
# fetch NAME [SOURCE [THING PACKAGE ...]]: $list becomes what tools/get_NAME.sh has from the network and SOURCE.
# What came from there is newer than both. Nothing else takes its place, so it is asked for again until it comes. Until
# then, the one from before or the checkout's small one serves. The things are what else it takes.
fetch() {
  list=build/databases/$1.txt
  newer "$list" "tools/get_$1.sh" ${2:+"$2"} || {
    (need npm npm node nodejs "${@:3}") && "tools/get_$1.sh" ${2:+"$2"} "$list"
  } || {
    [ -s "$list" ] || list=tools/$1.txt
    echo "no $1 from the network: $list serves"
  }
}
# make_database LIST OUT MAKER [ARGUMENT...]: again when the list or its maker has changed.
make_database() {
  local compiled=build/release/tools/CMakeFiles/$3.dir/$3.cpp.o  # newer also when only a header has changed
  newer "$2" "$1" "$compiled" || "build/release/tools/$3" "$1" "$2" "${@:4}"
}

fetch english_words
english=$list
make_database "$english" build/databases/english.ldb make_language_database 50000

# The Chinese database also says how characters are written, and has English words. Rare places are a category. All of
# them are under CC-BY-SA, as the list of words is (tools/get_chinese_words.sh).
chinese=build/databases/chinese
fetch chinese_words '' tslminfo sunpinyin-utils /usr/lib/*/sunpinyin/data/lm_sc.t3g sunpinyin-data
words=$list
fetch chinese_characters "$words" bzip2 bzip2
newer $chinese.txt "$words" "$list" "$english" || {
  cat "$words" "$list"
  awk 'NF == 1 && /^[a-z]|^I$/ && ++n <= 3000 { print $1, int(100000 / n) + 1 }' "$english"
} > $chinese.txt
make_database $chinese.txt $chinese.ldb make_chinese_database
make_database $chinese.txt ${chinese}_places.ldb make_chinese_database 100000 225 300
# The rest is rarely drawn over the keyboard, and would make the search slow.
make_database $chinese.txt ${chinese}_spellings.ldb make_spelling_database 60000

fetch korean_words
for number in 274 1810; do
  make_database "$list" build/databases/korean_$number.ldb make_language_database 200000 $number
done

book=build/databases/book.txt
newer $book tools/get_book.sh || tools/get_book.sh $book || echo "no book from the network"

# Written English is learnt from fonts that the network has.
fonts=build/databases/fonts written=build/databases/written_english.dat
if [ -s $fonts/EMSAllure.svg ] || tools/get_pen_fonts.sh $fonts; then
  newer $written "$english" || build/release/tools/train_european $fonts "$english" $written 5000 3000
fi

# in_java FOLDER CLASS [ARGUMENT...]: runs a class in a folder below build/, emptied before. Its properties say where
# the library is, the programs of tools/, the sources of the checkout and the databases.
java=$(dirname "$(readlink -f "$(command -v javac)")")/java
in_java() {
  tests/host/run.sh "$PWD/build/$1" "$java" -Djava.awt.headless=true -Dfile.encoding=UTF-8 \
    -Dorbe.library="${ORBE_LIBRARY:-$PWD/build/release/libjni_orbeime.so}" -Dorbe.tools="$PWD/build/release/tools" \
    -Dorbe.source="$PWD" -Dorbe.databases="$PWD/build/databases" -cp "$PWD/build/release/java_classes" "${@:2}"
}
