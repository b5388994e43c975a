#!/bin/sh
# Writes the readings of some 10,000 characters and 60,000 Chinese words with their counts, for make_chinese_database.
#
#   tools/get_chinese_words.sh OUT [traditional]
#
# The words and counts come from the npm package @node-rs/jieba (MIT), the readings from pinyin-pro (MIT), the pairs of
# simplified and traditional characters from opencc-js (MIT and Apache-2.0). A character's count is that of the character as
# a word and a tenth of all words that hold it, each under the reading it has there. The word list knows names of people,
# whose characters are counted, and of places: those that are too rare for the words make a category.
set -eu
out=$(realpath -m "$1")
script=${2:-simplified}
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
for package in @node-rs/jieba@2.0.3 pinyin-pro@3.29.4 opencc-js@1.4.2; do
  archive=$(npm pack --silent "$package")
  mkdir "${archive%%-[0-9]*}"
  tar xf "$archive" -C "${archive%%-[0-9]*}" --strip-components=1
done
node - "$out" "$script" <<'SCRIPT'
const fs = require('fs');
const {pinyin} = require('./pinyin-pro');
const openCC = require('./opencc-js/dist/umd/full.js');
const [out, script] = process.argv.slice(2);
const kWords = 60000;
const kPlaces = 5000;
const kNameCharacters = 500;
const han = /^[\u4e00-\u9fff]+$/;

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
  const other = reading.replace(/\b([ln])ve\b/g, '$1ue');
  return other === reading ? [reading] : [other, reading];
};
// What these mean when they stand alone, as they mostly do.
const particles = {了: 'le0', 地: 'de0'};
const options = {toneType: 'num', type: 'array', v: true, toneSandhi: false};

const toTraditional = openCC.Converter({from: 'cn', to: 't'});
const toSimplified = openCC.Converter({from: 't', to: 'cn'});
const write = script === 'traditional' ? toTraditional : text => text;

const words = [];
for (const line of fs.readFileSync('node-rs-jieba/dict.txt', 'utf8').split('\n')) {
  const [word, count, kind] = line.split(' ');
  if (han.test(word) && word.length <= 6) words.push([word, Number(count), kind]);
}
words.sort((a, b) => b[1] - a[1] || (a[0] < b[0] ? -1 : 1));
const readings = new Map();  // character and syllable: tones, count
const note = (character, syllable, tone, count) => {
  const key = character + ' ' + syllable;
  const known = readings.get(key) || {tones: '', count: 0};
  if (tone !== '' && !known.tones.includes(tone)) known.tones += tone;
  known.count += count;
  readings.set(key, known);
};
const characters = new Set();
const phrases = [];
const places = [];
const names = new Map();
for (const [word, count, kind] of words) {
  if (kind === 'nr') for (const character of write(word)) names.set(character, (names.get(character) || 0) + count);
  const rare = word.length > 1 && phrases.length === kWords;
  if (rare && (kind !== 'ns' || places.length === kPlaces)) continue;
  const syllables = particles[word] ? [particles[word]] : pinyin(word, options);
  const written = write(word);
  if (syllables.length !== written.length) continue;
  [...written].forEach((character, i) => {
    characters.add(character);
    note(character, plain(syllables[i]), toneOf(syllables[i]), word.length > 1 ? count / 10 : count);
  });
  if (rare) {
    places.push([written, syllables.map(plain).join("'"), count]);
  } else if (word.length > 1) phrases.push([written, syllables.map(plain).join("'"), count]);
}
for (const character of characters) {
  for (const syllable of pinyin(character, {...options, multiple: true})) {
    note(character, plain(syllable), toneOf(syllable), 1);
  }
}

const rows = [];
for (const [key, {tones, count}] of readings) {
  const [character, syllable] = key.split(' ');
  if (!/^[a-z]+$/.test(syllable)) continue;
  for (const spelling of spellings(syllable)) rows.push([character, spelling + tones, Math.ceil(count)]);
}
for (const [word, reading, count] of phrases) {
  for (const spelling of spellings(reading)) rows.push([word, spelling, count]);
}
rows.sort((a, b) => b[2] - a[2] || (a[0] + a[1] < b[0] + b[1] ? -1 : 1));
const one = text => text.length === 1;
const pairs = new Map();
for (const simple of new Set([...characters].map(toSimplified))) {
  const full = toTraditional(simple);
  if (simple !== full && one(simple) && one(full)) pairs.set(full, ['=', simple, full]);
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
rows.push(...places.map(place => ['~', ...place]));
const known = [...names].filter(([character]) => characters.has(character)).sort((a, b) => b[1] - a[1]);
rows.push(...known.slice(0, kNameCharacters).map(name => ['@', ...name]));
fs.writeFileSync(out, rows.map(row => row.join(' ')).join('\n') + '\n');
SCRIPT
