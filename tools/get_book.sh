#!/bin/bash
# Writes the text of a book, a paragraph a line: the Debian Administrator's Handbook (GPL-2+ or CC-BY-SA-3.0), from
# Debian's package of it.
#
#   tools/get_book.sh OUT [LANGUAGE]     en-US, de-DE, fr-FR, es-ES, it-IT, pt-BR ...
#
# Listings, menus and notes on the page itself are left out: they aren't written by anybody.
set -euo pipefail
out=$(realpath -m "$1")
language=${2:-en-US}
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
apt-get -qq -o APT::Sandbox::User=root -o Acquire::Retries=0 download debian-handbook
dpkg-deb --fsys-tarfile debian-handbook_*.deb | tar x --strip-components=7 --wildcards "*/html/$language/*.html"
perl -CSD - > "$out" <<'SCRIPT'
use utf8;
sub page { local $/; open my $file, '<:utf8', $_[0] or return ''; <$file> }
my (%seen, @pages);
for (page('index.html') =~ /href="([^"#]+\.html)/g) { push @pages, $_ unless $seen{$_}++; }
my %entities = (amp => '&', lt => '<', gt => '>', quot => '"', nbsp => ' ');
for (map { page($_) } grep { $_ ne 'index.html' } @pages) {
  s/<pre\b.*?<\/pre>//gs;
  for my $paragraph (/<div class="para">(.*?)<\/div>/gs) {
    $paragraph =~ s/<[^>]*>//g;
    $paragraph =~ s/&#(x?)([0-9a-fA-F]+);/chr($1 ? hex $2 : $2)/ge;
    $paragraph =~ s/&(\w+);/$entities{$1} \/\/ ' '/ge;
    $paragraph =~ s/\s+/ /g;
    $paragraph =~ s/^ | $//g;
    print "$paragraph\n" if length $paragraph;
  }
}
SCRIPT
