#pragma once

#include "battle/gem/GemMatchDefines.h"
#include "engine/base/Value.h"

namespace battle {

// One gem of a board. Row 1 is the lowest, column 1 the leftmost.
class Gem {
public:
	int gemId = 0; // unique on its board while it lives; 0: the cell is empty
	int row = 0, col = 0, lastRow = 0;
	int gemFactionType = GemFactionTypeEnum::NONE;
	int gemKindType = GemKindTypeEnum::NORMAL;
	int gemEffectType = GemEffectTypeEnum::NORMAL;
	int hitPoints = 0;   // hits that it withstands; below 0 it is destroyed
	int roundPoints = 0; // rounds until it destroys itself; 0: it never does
	bool movable = true, matchable = true;
	bool frozen = false; // can't be moved until a hit has burst its ice

	int getGemFactionType() const { return gemFactionType; }
	int getGemEffectType() const { return gemEffectType; }
	bool isSpecial() const { return gemEffectType > GemEffectTypeEnum::NORMAL; }
	// Whether the player may move it: both the rules and the board on the screen ask here.
	bool isManualMovable() const { return movable && !(frozen && hitPoints > 0); }

	void reset() { *this = Gem(); }
	void resetAttrToNormalKind();
	// A row of the gem kind table {kind, movable, matchable, hitPoints, roundPoints}; params may hold hitPoints and roundPoints
	// of its own.
	void updateAttrByKindCfg(const engine::Value &kindCfg, const engine::Value &params = {});

	// How a gem travels: {row, col, gemFactionType, gemKindType, gemEffectType, gemId}.
	engine::Value record() const;
	// One number for all but the place, as boards are sent: configuration id + hit points x 10^6 + round points x 10^8.
	int64_t pack() const;
	// Keeps the place; kinds get their further attributes from their row. False: no such gem, and nothing has changed.
	bool unpack(int64_t packed);
};

} // namespace battle
