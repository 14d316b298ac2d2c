#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/gem/GemMatchDefines.h"

namespace battle {

class Gem;

inline constexpr int GemRowNum = 5, GemColNum = 7;

struct GemConfig {
	int faction = 0, kind = 0, effect = 0;
};
int EncodeGemConfigID(int faction, int kind, int effect); // faction x 10000 + kind x 100 + effect
GemConfig DecodeGemConfigID(int id);                      // all 0 for no gem

struct GemCoord {
	int row = 0, col = 0;
	bool operator==(const GemCoord &) const = default;
};
inline int RC2Index(int row, int col)
{
	return (row - 1) * GemColNum + col;
}

// The cells at these {row step, column step} that lie on the board, in the steps' order.
std::vector<GemCoord> GetGemCoordListByDirectionList(int row, int col, std::span<const GemCoord> steps);
// The cells that a quad, quad-diagonal or penta-diagonal gem hits from its place, nearest first. A penta
// gem hits by faction, wherever the gems are, so it has none.
std::vector<GemCoord> GetEffectTargetCoordList(int row, int col, int effect);

std::string Gem_getStrGem(const Gem &gem); // for logs: "3,7 ice quad"

} // namespace battle
