#!/usr/bin/perl
# Makes the symbol tables of engine/core/symbols/ from the Unicode database that comes with perl:
#   tools/make_symbol_tables.pl engine/core/symbols && clang-format -i engine/core/symbols/*_table.h
#
# The tables stand at Unicode 6.1, whatever perl brings: language databases and learned words were made with
# these classes and case pairs, so a symbol assigned later must stay unassigned here.
use strict;
use warnings;
use Unicode::UCD qw(charinfo);

my $folder = shift or die "usage: $0 FOLDER\n";
my $assigned = qr/\p{Present_In: 6.1}/;

# In the order in which Unicode's Scripts.txt first lists them; those without a character in 16 bits are kept for the count.
my @scripts = qw(Common Latin Greek Cyrillic Armenian Hebrew Arabic Syriac Thaana Devanagari Bengali Gurmukhi Gujarati
  Oriya Tamil Telugu Kannada Malayalam Sinhala Thai Lao Tibetan Myanmar Georgian Hangul Ethiopic Cherokee
  Canadian_Aboriginal Ogham Runic Khmer Mongolian Hiragana Katakana Bopomofo Han Yi Old_Italic Gothic Deseret Inherited
  Tagalog Hanunoo Buhid Tagbanwa Limbu Tai_Le Linear_B Ugaritic Shavian Osmanya Cypriot Braille Buginese Coptic
  New_Tai_Lue Glagolitic Tifinagh Syloti_Nagri Old_Persian Kharoshthi Balinese Cuneiform Phoenician Phags_Pa Nko
  Sundanese Lepcha Ol_Chiki Vai Saurashtra Kayah_Li Rejang Lycian Carian Lydian Cham Tai_Tham Tai_Viet Avestan
  Egyptian_Hieroglyphs Samaritan Lisu Bamum Javanese Meetei_Mayek Imperial_Aramaic Old_South_Arabian
  Inscriptional_Parthian Inscriptional_Pahlavi Old_Turkic Kaithi Batak Brahmi Mandaic);

sub is_assigned { my $u = shift; return ($u >= 0xD800 && $u <= 0xDFFF) || chr($u) =~ $assigned; }

# White space and controls: U+180E counts as a space, as it did then.
sub is_space {
  my $u = shift;
  return $u == 0 || ($u >= 0x07 && $u <= 0x19) || $u == 0x20 || ($u >= 0x7F && $u <= 0xA0) || $u == 0x180E
    || ($u > 0xA0 && chr($u) =~ /\p{Z}/);
}

sub symbol_class {
  my $u = shift;
  return 0 if is_space($u);
  return 4 unless is_assigned($u);
  return 1 if chr($u) =~ /[\p{P}\p{S}]/;
  return 2 if chr($u) =~ /\p{N}/;
  return 3;
}

# Not a letter. The soft hyphen goes with the punctuation around it.
sub is_free {
  my $u = shift;
  return is_assigned($u) && ($u == 0xAD || chr($u) =~ /[\p{Zs}\p{N}\p{P}\p{S}\p{M}]/) ? 1 : 0;
}

my %script_number;
for my $i (0 .. $#scripts) {
  next if $scripts[$i] eq 'Inherited';
  my $name = $scripts[$i];
  $script_number{$i + 1} = qr/\p{Script=$name}/;
}
my $last_script = 1;
sub script {
  my $u = shift;
  return 0 if $u >= 0xD800 && $u <= 0xF8FF || !is_assigned($u);
  my $ch = chr($u);
  return $last_script if $ch =~ $script_number{$last_script};
  for my $n (keys %script_number) { return $last_script = $n if $ch =~ $script_number{$n}; }
  return 0;
}

sub write_table {
  my ($file, $about, $declaration, @rows) = @_;
  open my $out, '>', "$folder/$file" or die "$folder/$file: $!\n";
  print $out "// $_\n" for @$about;
  print $out "// Made by tools/make_symbol_tables.pl: change that, not this.\n#pragma once\n\n";
  print $out "#include <cstdint>\n\n$declaration = {\n";
  print $out "    {$_},\n" for @rows;
  print $out "};\n";
  close $out or die "$folder/$file: $!\n";
}

# Runs of symbols with the same value; those with the value `skip` are left out.
sub runs {
  my ($value, $skip) = @_;
  my @rows;
  my ($start, $current) = (0, $value->(0));
  for my $u (1 .. 0x10000) {
    my $next = $u < 0x10000 ? $value->($u) : -1;
    next if $next == $current;
    push @rows, [$start, $u - 1, $current] if $current != $skip;
    ($start, $current) = ($u, $next);
  }
  return @rows;
}

write_table('class_table.h', ['Classes of symbols, as runs; what no run covers is unassigned.'],
  "struct SymbolClassRun {\n  uint16_t first, last;\n  uint8_t symbolClass;\n};\n\n"
    . 'inline constexpr SymbolClassRun kSymbolClassRuns[]',
  map { sprintf '0x%04X, 0x%04X, %d', @$_ } runs(\&symbol_class, 4));

write_table('script_table.h', ['Scripts of symbols, as runs; what no run covers has none.'],
  "struct SymbolScriptRun {\n  uint16_t first, last;\n  uint8_t script;\n};\n\n"
    . 'inline constexpr SymbolScriptRun kSymbolScriptRuns[]',
  map { sprintf '0x%04X, 0x%04X, %d', @$_ } runs(\&script, 0));

write_table('free_character_table.h', ['Symbols that are no letters, as runs.'],
  "struct FreeCharacterRun {\n  uint16_t first, last;\n};\n\n"
    . 'inline constexpr FreeCharacterRun kFreeCharacterRuns[]',
  map { sprintf '0x%04X, 0x%04X', @$_[0, 1] } runs(\&is_free, 0));

# Case pairs. A partner that was assigned later, or lies past 16 bits, is none.
sub delta {
  my ($u, $mapped) = @_;
  return 0 if !$mapped;
  my $to = hex $mapped;
  return $to <= 0xFFFF && is_assigned($to) ? $to - $u : 0;
}
my (%lower, %upper);
for my $u (grep { is_assigned($_) && chr($_) =~ /\p{L}|\p{N}|\p{S}|\p{M}/ } 0 .. 0xFFFF) {
  next if $u >= 0x3400 && $u < 0xA000 || $u >= 0xAC00 && $u < 0xF900;
  my $info = charinfo($u) or next;
  my ($l, $p) = (delta($u, $info->{lower}), delta($u, $info->{upper}));
  ($lower{$u}, $upper{$u}) = ($l, $p) if $l || $p;
}
# These two have no capital of one symbol; the capital without the accent stands for it.
($lower{0x0390}, $upper{0x0390}) = (0, 0x03AA - 0x0390);
($lower{0x03B0}, $upper{0x03B0}) = (0, 0x03AB - 0x03B0);

# Alphabets are runs of step 1, alternating capitals and small letters runs of step 2.
my @rows;
my %left = map { $_ => 1 } keys %lower;
for my $u (sort { $a <=> $b } keys %lower) {
  next unless $left{$u};
  my $same = sub { my $v = shift; return $left{$v} && $lower{$v} == $lower{$u} && $upper{$v} == $upper{$u} };
  my $step = $same->($u + 1) ? 1 : 2;
  my $last = $u;
  $last += $step while $same->($last + $step);
  $step = 1 if $last == $u;
  for (my $v = $u; $v <= $last; $v += $step) { delete $left{$v}; }
  push @rows, sprintf '0x%04X, 0x%04X, %d, %d, %d', $u, $last, $step, $lower{$u}, $upper{$u};
}
write_table('case_table.h',
  ['Case pairs: what is added to a symbol for its lower and for its upper case. Every `step`th symbol of a run has them.'],
  "struct SymbolCaseRun {\n  uint16_t first, last;\n  uint8_t step;\n  int32_t toLower, toUpper;\n};\n\n"
    . 'inline constexpr SymbolCaseRun kSymbolCaseRuns[]',
  @rows);
