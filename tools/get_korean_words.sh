#!/bin/sh
# Writes some 110,000 Korean words, the most frequent first, and 20,000 pairs of words that follow one another, for
# make_language_database.
#
#   tools/get_korean_words.sh OUT
#
# The words come from the Debian package hunspell-ko (MPL-1.1, GPL-2+ or LGPL-2.1+), which has no counts. Those, the words
# as they stand in sentences, and the pairs come from the text of libreoffice-help-ko (MPL-2.0).
set -eu
out=$(realpath -m "$1")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
apt-get -qq -o APT::Sandbox::User=root -o Acquire::Retries=0 download hunspell-ko libreoffice-help-ko
for package in *.deb; do dpkg-deb -x "$package" .; done
node - "$out" <<'SCRIPT'
const fs = require('fs');
const path = require('path');
const hangul = /^[가-힣]+$/;
const pages = folder => fs.readdirSync(folder, {withFileTypes: true}).flatMap(entry => {
  const name = path.join(folder, entry.name);
  return entry.isDirectory() ? pages(name) : name.endsWith('.html') ? [name] : [];
});

const counts = new Map();
const pairs = new Map();
const count = (map, key) => map.set(key, (map.get(key) || 0) + 1);
for (const page of pages('usr/share/libreoffice/help/ko/text').sort()) {
  const text = fs.readFileSync(page, 'utf8').replace(/<(script|style)[^]*?<\/\1>/g, '\n').replace(/<\/?(p|h\d|li|td|div)\b[^>]*>/g, '\n');
  for (const sentence of text.replace(/<[^>]*>/g, '').normalize('NFC').split(/[\n.,:;?!()"]+/)) {
    let before = '';
    for (const word of sentence.trim().split(/\s+/)) {
      const known = hangul.test(word);
      if (known) count(counts, word);
      if (known && before) count(pairs, before + ' ' + word);
      before = known ? word : '';
    }
  }
}
for (const line of fs.readFileSync('usr/share/hunspell/ko.dic', 'utf8').normalize('NFC').split('\n').slice(1)) {
  const word = line.split('/')[0].trim();
  if (hangul.test(word) && !counts.has(word)) counts.set(word, 0);
}
const byCount = (a, b) => b[1] - a[1] || (a[0] < b[0] ? -1 : 1);
const words = [...counts].sort(byCount).map(([word]) => word);
const following = [...pairs].filter(([, times]) => times > 1).sort(byCount).slice(0, 20000);
fs.writeFileSync(process.argv[2], [...words, ...following.map(([pair, times]) => pair + ' ' + times)].join('\n') + '\n');
SCRIPT
