#!/bin/sh
# Writes how the characters of a word list are written, for make_chinese_database: their strokes, their components, their
# Cangjie codes. Punctuation and frequent characters are those of chinese_characters.txt.
#
#   tools/get_chinese_characters.sh WORDS OUT
#
# The strokes come from the Debian package rime-data-stroke (LGPL-3), codes and components from unicode-data (Unicode
# licence). Both are taken apart, not installed. Components are the radicals from U+2E80 on: each is written as the
# character that Unicode calls its equal, and has the characters of its number that begin with its strokes.
set -eu
words=$(realpath "$1")
out=$(realpath -m "$2")
small=$(dirname "$(realpath "$0")")/chinese_characters.txt
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
apt-get -qq -o APT::Sandbox::User=root -o Acquire::Retries=0 download rime-data-stroke unicode-data
for package in *.deb; do dpkg-deb -x "$package" .; done
bzip2 -d usr/share/unicode/Unihan_DictionaryLikeData.txt.bz2 usr/share/unicode/Unihan_IRGSources.txt.bz2 \
  usr/share/unicode/Unihan_RadicalStrokeCounts.txt.bz2
node - "$words" "$small" "$out" <<'SCRIPT'
const fs = require('fs');
const [wordFile, smallFile, out] = process.argv.slice(2);
const lines = file => fs.readFileSync(file, 'utf8').split('\n').filter(line => line !== '' && line[0] !== '#');
const unicode = file => lines('usr/share/unicode/' + file);
const characterOf = code => String.fromCodePoint(parseInt(code.replace('U+', ''), 16));

const used = new Set();
const traditional = new Map();
for (const line of lines(wordFile)) {
  const [word, simple, full] = line.split(' ');
  if (word.length === 1 && word >= '\u4e00') used.add(word);
  if (word === '=') traditional.set(simple, full);
}

// The small list is simplified; the words may not be.
const asUsed = character => used.has(character) ? character : traditional.get(character) || character;
const rows = lines(smallFile).filter(line => '>^!'.includes(line[0])).map(line => line.replace(/./g, asUsed));
const strokes = new Map();
for (const line of lines('usr/share/rime-data/stroke.dict.yaml')) {
  const [character, keys] = line.split('\t');
  if (!keys || character.length !== 1 || !/^[hspnz]+$/.test(keys)) continue;
  const order = keys.replace(/./g, key => 'hspnz'.indexOf(key) + 1);
  if (!strokes.has(character)) strokes.set(character, new Set());
  strokes.get(character).add(order);
}
for (const character of used) {
  for (const order of strokes.get(character) || []) if (order.length <= 55) rows.push(`/ ${character} ${order}`);
}

const radicals = new Map();  // number: characters
const numbers = new Map();   // character: its numbers
for (const line of [...unicode('Unihan_IRGSources.txt'), ...unicode('Unihan_RadicalStrokeCounts.txt')]) {
  const [code, field, value] = line.split('\t');
  if (field !== 'kRSUnicode') continue;
  const character = characterOf(code);
  numbers.set(character, value.split(' ').map(part => parseInt(part)));
  for (const number of numbers.get(character)) {
    if (!radicals.has(number)) radicals.set(number, []);
    if (used.has(character)) radicals.get(number).push(character);
  }
}
for (const line of unicode('EquivalentUnifiedIdeograph.txt')) {
  const [range, equal] = line.split('#')[0].split(';').map(part => part.trim());
  if (!equal) continue;
  const [first, last = first] = range.split('..').map(code => parseInt(code, 16));
  const own = characterOf(equal);
  const orders = strokes.get(own);
  if (!orders || !numbers.has(own)) continue;
  const begins = character => [...(strokes.get(character) || [])].some(order => order.startsWith([...orders][0]));
  const having = numbers.get(own).flatMap(number => radicals.get(number)).filter(begins);
  for (let code = Math.max(first, 0x2E80); code <= Math.min(last, 0x2FD5) && having.length > 0; ++code) {
    rows.push(`+ ${String.fromCodePoint(code)} ${[...orders][0]} ${having.join('')}`);
  }
}

for (const line of unicode('Unihan_DictionaryLikeData.txt')) {
  const [code, field, value] = line.split('\t');
  if (field !== 'kCangjie' || !used.has(characterOf(code))) continue;
  for (const letters of value.split(' ')) if (/^[A-Z]{1,5}$/.test(letters)) rows.push(`[ ${characterOf(code)} ${letters}`);
}
fs.writeFileSync(out, rows.join('\n') + '\n');
SCRIPT
