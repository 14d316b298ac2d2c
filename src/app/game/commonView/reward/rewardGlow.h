#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// The light of the popups that show what was won: a flash, rays that go on turning, gold that rains. Their layouts
// have the nodes of "rewardGlow", and the effects stand in res/layouts/reward.
class rewardGlow : public View {
public:
	using View::View;
	void play(); // from its beginning

private:
	void effect(const char *layout, const char *holder, bool loops);
};

// The crest of such a popup springs up in that light, with its title.
void showBanner(View &popup, const Value &title);

} // namespace game
