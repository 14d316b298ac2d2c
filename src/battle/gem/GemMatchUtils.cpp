/*
 * Packs a gem's faction, kind and effect into one number and back, and works out which board cells
 * an effect reaches. Rows and columns count from 1, and each list of target cells goes through the
 * same bounds test, so near an edge it is shorter.
 */
#include "battle/gem/GemMatchUtils.h"

#include "battle/gem/Gem.h"

namespace battle {

int EncodeGemConfigID(int faction, int kind, int effect)
{
	// Faction 2, kind 1 and effect 3 give 20103. Kind and effect must stay within 0 to 99, or they
	// run into the field above and decode as something else.
	return faction * 10000 + kind * 100 + effect;
}

GemConfig DecodeGemConfigID(int id)
{
	return {id / 10000, id / 100 % 100, id % 100};
}

std::vector<GemCoord> GetGemCoordListByDirectionList(int row, int col, std::span<const GemCoord> steps)
{
	std::vector<GemCoord> found;
	for (auto [rowStep, colStep] : steps)
		if (int r = row + rowStep, c = col + colStep; r >= 1 && r <= GemRowNum && c >= 1 && c <= GemColNum)
			found.push_back({r, c});
	return found;
}

std::vector<GemCoord> GetEffectTargetCoordList(int row, int col, int effect)
{
	static constexpr GemCoord neighbours[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
	static constexpr GemCoord diagonals[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}, {2, 2}, {-2, 2}, {-2, -2}, {2, -2},
											 {3, 3}, {-3, 3}, {-3, -3}, {3, -3}, {4, 4}, {-4, 4}, {-4, -4}, {4, -4}};
	switch (effect) {
	case GemEffectTypeEnum::QUAD: return GetGemCoordListByDirectionList(row, col, neighbours);
	// Takes the first four steps, the cells that touch the gem, so the nearest diagonals must stay
	// at the front of the table.
	case GemEffectTypeEnum::QUAD_DIAGONAL: return GetGemCoordListByDirectionList(row, col, std::span(diagonals, 4));
	case GemEffectTypeEnum::PENTA_DIAGONAL: return GetGemCoordListByDirectionList(row, col, diagonals);
	default: return {};
	}
}

std::string Gem_getStrGem(const Gem &gem)
{
	static constexpr const char *factions[] = {"none", "fire", "ice", "nature", "dark", "holy", "extra"};
	static constexpr const char *effects[] = {"", " quad", " quad-diagonal", " penta", " penta-diagonal"};
	std::string text = std::to_string(gem.row) + "," + std::to_string(gem.col) + " ";
	text += gem.gemFactionType >= 0 && gem.gemFactionType <= 6 ? factions[gem.gemFactionType] : "?";
	text += gem.gemEffectType >= 0 && gem.gemEffectType <= 4 ? effects[gem.gemEffectType] : " ?";
	if (gem.gemKindType != GemKindTypeEnum::NORMAL)
		text += " kind " + std::to_string(gem.gemKindType);
	return text;
}

} // namespace battle
