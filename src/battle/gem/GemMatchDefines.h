#pragma once

namespace battle {

struct GemFactionTypeEnum {
	enum Type : int { NONE, FIRE, ICE, NATURE, DARK, HOLY, EXTRA };
};

// Further kinds are rows of the gem kind table.
struct GemKindTypeEnum {
	enum Type : int { NORMAL = 1 };
};

// What a gem sets off when it goes: its four neighbours, its four diagonal neighbours, every gem of its
// faction, or both diagonals through it.
struct GemEffectTypeEnum {
	enum Type : int { NORMAL, QUAD, QUAD_DIAGONAL, PENTA, PENTA_DIAGONAL };
};

inline constexpr int GEM_CONFIG_ID_NONE = 0;

} // namespace battle
