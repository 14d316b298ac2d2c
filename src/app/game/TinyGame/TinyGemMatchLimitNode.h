#pragma once

#include "app/common/helpers/timeTexts.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

using namespace engine;

// What the gem game's player has left: the time that has passed, and the moves. The layout has one row for each.
class TinyGemMatchLimitNode : public View {
public:
	using View::View;
	void enableTimeLimit() { child("limitTime")->setVisible(true); }
	void enableRoundLimit() { child("limitRound")->setVisible(true); }
	void updateRound(int left) { row("limitRound")->setString(std::to_string(left)); }
	void updateTimeLimit(double seconds) { row("limitTime")->setString(ZadaDConvertSecondToStringNoDayNoHour(seconds)); }

private:
	Ref<Label> row(const char *name) const { return childOf<Label>(*child(name), "txtLimit"); }
};

} // namespace game
