#pragma once

#include "app/game/TailorSkin/Look.h"

// What hangs in the tailor's wardrobe, and in which order.
namespace game::tailor {

struct Kept {
	Look look;
	std::vector<int64_t> decorations; // that bring it: one for good, others for some days
	bool isOwned = false;
	int64_t shown() const; // the one that lasts longest: one for good, else the fewest days
};

struct Section { // all looks of a kind, those that are owned first
	int kind = 0;
	std::vector<Kept> looks;
	int rows() const { return int(looks.size() + perRow - 1) / perRow; }
	static constexpr int perRow = 3;
};
std::vector<Section> getSections(int kind = 0); // SkinTypeEnum; 0: all kinds that the tailor knows

struct TailorRead {
	static Value getWardrobeCfg(int kind); // {titleImage, typeName, black, order}; nothing for other kinds
};

} // namespace game::tailor
