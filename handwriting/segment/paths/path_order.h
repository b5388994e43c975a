// Ranks the paths that the search found, best first.
#pragma once

struct Beam;

void RankPaths(Beam* beam);
