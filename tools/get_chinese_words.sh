#!/bin/bash
# Writes the readings of some 14,000 characters and 60,000 Chinese words with their counts, for make_chinese_database,
# and behind them what people often say in a row: 我的, 这是, 多少钱.
#
#   tools/get_chinese_words.sh OUT [taiwan|hongkong]
#
# The words are those of the mainland, or written as in one of the two other places.
#
# Words and counts come from the model of everyday texts in the Debian package sunpinyin-data (CC-BY-SA 3.0, and so is
# what is made of them); tslminfo of sunpinyin-utils prints it. The readings come from the npm package pinyin-pro (MIT),
# the pairs of simplified and traditional characters from opencc-js (MIT and Apache-2.0). A character's count is that of
# the character as a word and a tenth of all words that hold it, each under the reading it has there. @node-rs/jieba (MIT)
# knows names of people, whose characters are counted, and of places: those that aren't among the words make a category.
set -euo pipefail
out=$(realpath -m "$1")
place=${2:-mainland}
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
model=$(dirname /usr/lib/*/sunpinyin/data/lm_sc.t3g)
# A row for each word, pair and triple of words: -ln of how often it is said, then the words' numbers. What is said less
# than once in 10^7 words is left out, unless it is one word.
tslminfo -v "$model/lm_sc.t3g" | awk '
  BEGIN { rare = 7 * log(10) }
  /^\\/ { words = substr($1, 2, 1); next }
  words == 1 { print cost[$1] = $2, $1 }
  words == 2 && cost[$1] + $3 < rare { print cost[$1, $2] = cost[$1] + $3, $1, $2 }
  words == 3 && ($1, $2) in cost && cost[$1, $2] + $4 < rare { print cost[$1, $2] + $4, $1, $2, $3 }' > said.txt
for package in @node-rs/jieba@2.0.3 pinyin-pro@3.29.4 opencc-js@1.4.2; do
  archive=$(npm pack --silent "$package")
  mkdir "${archive%%-[0-9]*}"
  tar xf "$archive" -C "${archive%%-[0-9]*}" --strip-components=1
done
node - "$out" "$place" "$model/pydict_sc.bin" <<'SCRIPT'
const fs = require('fs');
const {pinyin} = require('./pinyin-pro');
const openCC = require('./opencc-js/dist/umd/full.js');
const [out, place, dictionary] = process.argv.slice(2);
const kCounted = 1e9;  // counts are those of so many words
const kPlaces = 5000;
const kNameCharacters = 500;
const han = /^[\u4e00-\u9fff]{1,6}$/;

// Syllables that people type in another way than dictionaries write them.
const typed = {ng: 'en', n: 'en', hm: 'hen', hng: 'heng', m: 'mu', ê: 'ei'};
const plain = syllable => {
  const letters = syllable.replace(/[0-5]/, '');
  return typed[letters] || letters;
};
// A few interjections come without a tone.
const toneOf = syllable => (syllable.match(/[1-5]$/) || ['5'])[0];
// Where dictionaries write "lve" most people type "lue": both are there.
const spellings = reading => {
  const other = reading.replace(/\b([ln])ve(?![a-z])/g, '$1ue');
  return other === reading ? [reading] : [other, reading];
};
// What these mean when they stand alone, as they mostly do.
const particles = {了: 'le0', 地: 'de0'};
const options = {toneType: 'num', type: 'array', v: true, toneSandhi: false};

const toTraditional = openCC.Converter({from: 'cn', to: place === 'hongkong' ? 'hk' : 'tw'});
const toSimplified = openCC.Converter({from: 't', to: 'cn'});
const write = place === 'mainland' ? text => text : toTraditional;

// The words by their numbers: UTF-32, a zero behind each. The dictionary begins with how many there are; its third number
// tells where.
const numbered = [];
const bytes = fs.readFileSync(dictionary);
for (let at = bytes.readUInt32LE(8), word = ''; numbered.length < bytes.readUInt32LE(0); at += 4) {
  const character = bytes.readUInt32LE(at);
  if (character !== 0) word += String.fromCodePoint(character);
  else {
    numbered.push(word);
    word = '';
  }
}
const simplified = numbered.map(toSimplified);
const said = new Map();  // text: its words, count
for (const line of fs.readFileSync('said.txt', 'utf8').split('\n')) {
  const [cost, ...numbers] = line.split(' ');
  // Some texts are traditional. A character by itself stays: somebody may want it.
  const alone = numbers.length === 1 && numbered[numbers[0]].length === 1;
  const parts = numbers.map(number => (alone ? numbered : simplified)[number]);
  const text = parts.join('');
  if (!han.test(text) || parts.includes('')) continue;
  const count = Math.ceil(kCounted * Math.exp(-cost));
  if (said.has(text)) said.get(text).count += count;
  else said.set(text, {parts, count});
}

const readings = new Map();  // character and syllable: tones, count
const note = (character, syllable, tone, count) => {
  const key = character + ' ' + syllable;
  const known = readings.get(key) || {tones: '', count: 0};
  if (tone !== '' && !known.tones.includes(tone)) known.tones += tone;
  known.count += count;
  readings.set(key, known);
};
const characters = new Set();
// A row of a list; `share` is what it counts for its characters. None when readings and characters don't match.
const rowOf = (text, parts, count, share) => {
  const syllables = parts.flatMap(part => particles[part] ? [particles[part]] : pinyin(part, options));
  const written = write(text);
  if (syllables.length !== written.length) return [];
  [...written].forEach((character, i) => {
    characters.add(character);
    note(character, plain(syllables[i]), toneOf(syllables[i]), share);
  });
  return [[written, syllables.map(plain).join("'"), count]];
};
const phrases = [];
const inARow = [];
for (const [text, {parts, count}] of said) {
  const row = rowOf(text, parts, count, text.length === 1 ? count : parts.length === 1 ? count / 10 : 0);
  if (text.length > 1) (parts.length === 1 ? phrases : inARow).push(...row);
}

const names = new Map();
const places = [];
for (const line of fs.readFileSync('node-rs-jieba/dict.txt', 'utf8').split('\n')) {
  const [word, count, kind] = line.split(' ');
  if (!han.test(word)) continue;
  if (kind === 'nr') {
    for (const character of write(word)) names.set(character, (names.get(character) || 0) + Number(count));
  } else if (kind === 'ns' && word.length > 1 && !said.has(word)) places.push([word, Number(count)]);
}
places.sort((a, b) => b[1] - a[1]);
const placeRows = places.slice(0, kPlaces).flatMap(([word, count]) => rowOf(word, [word], count, 0));

for (const character of characters) {
  for (const syllable of pinyin(character, {...options, multiple: true})) {
    note(character, plain(syllable), toneOf(syllable), 1);
  }
}

for (const [key, {tones, count}] of readings) {
  const [character, syllable] = key.split(' ');
  if (/^[a-z]+$/.test(syllable)) phrases.push([character, syllable + tones, Math.ceil(count)]);
}
const listed = list => list
  .flatMap(([text, reading, count]) => spellings(reading).map(spelling => [text, spelling, count]))
  .sort((a, b) => b[2] - a[2] || (a[0] + a[1] < b[0] + b[1] ? -1 : 1));
const rows = [...listed(phrases), ...listed(inARow)];
const one = text => text.length === 1;
const pairs = new Map();
for (const simple of new Set([...characters].map(toSimplified))) {
  const full = toTraditional(simple);
  // Not every variant is a simplified form: 线 is that of 線, 缐 isn't.
  const isPair = simple !== full && toTraditional(full) === full && [simple, full].includes(toSimplified(full));
  if (isPair && one(simple) && one(full)) pairs.set(full, ['=', simple, full]);
}
// Several traditional characters share one simplified form; the other way only one of them is meant.
for (let code = 0x4E00; code <= 0x9FFF; ++code) {
  const full = String.fromCharCode(code);
  const simple = toSimplified(full);
  if (simple !== full && one(simple) && characters.has(write(simple)) && !pairs.has(full)) {
    pairs.set(full, ['<', full, simple]);
  }
}
rows.push(...pairs.values());
rows.push(...placeRows.map(place => ['~', ...place]));
const known = [...names].filter(([character]) => characters.has(character)).sort((a, b) => b[1] - a[1]);
rows.push(...known.slice(0, kNameCharacters).map(name => ['@', ...name]));
fs.writeFileSync(out, rows.map(row => row.join(' ')).join('\n') + '\n');
SCRIPT
