#pragma once

#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/teamAssist/assistTeam.h"

namespace game::assist {

// The heroes of a team in hero1 to hero5; where nobody stands, the place itself is seen.
inline void showHeads(const View &on, const Value &party)
{
	for (int place = 1; place <= 5; place++) {
		auto head = on.child("hero" + std::to_string(place))->as<heroHeadBox>();
		head->enabledDetail(false);
		head->init(heroAt(party, place));
	}
}

} // namespace game::assist
