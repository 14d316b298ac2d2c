#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ReportCtrl.h"
#include "engine/node/View.h"

namespace game {

// One of the lord's two answers, as a button: what he says, what it costs, and what it brings, to the last coin.
class AffairCard : public View {
public:
	explicit AffairCard(Node &button) : View(button) {}
	void show(const ReportCtrl::Choice &choice);
};

} // namespace game
