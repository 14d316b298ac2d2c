#pragma once

#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

namespace game {

class BattleView;

// One text that rises from a unit.
struct FloatTextParam {
	int floatTextType = BattleDef::FloatTextType::NORMAL_DAMAGE;
	std::string side; // of the unit
	Point pos;        // in the space of the battle's content node
	std::string text;
	std::string img;     // a picture beside it; of a notice, behind it
	std::string faction; // of the gem that has struck: "flame", "frost", "nature", "dark", "light"; else ""
	double scale = 1;
	double reach = 0; // how far it may reach to either side of the unit at unitX, where units stand close together; 0: anywhere
	double unitX = 0;
};

// The texts that rise from units: damage, cures, notices. Each kind has a layout with its look and movement, "battleText_"
// and the kind's name, in res/layouts/battle/texts.layouts.
class BattleTexts {
public:
	explicit BattleTexts(BattleView &view) : view_(view) {}
	void showBattleFloatTextAnim(const FloatTextParam &param);
	Point within(Point at, double halfWidth) const; // so that nothing leaves the screen's sides
	static std::string noticePicture(int textID);

private:
	BattleView &view_;
};

// A plain text that rises and is gone, over anything. Without a font there is none.
struct WaveText {
	std::string font = {};
	Color color{0, 255, 0};
	double scale = 1;
	int zOrder = 1;
	Point pos = {};
	double moveH = 80, duration = 1;
};
Ref<Node> createWaveBMP(const std::string &text, Node &parent, const WaveText &params);

} // namespace game
