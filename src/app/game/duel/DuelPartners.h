#pragma once

#include "engine/node/View.h"

namespace game {

// What the player's partners add to heroes of their element: a column beside a duel, and above it each of them in detail.
// It lies on the duel's screen.
class DuelPartners : public View {
public:
	explicit DuelPartners(Node &screen);
	void show(int faction); // 0: there is no hero
	void showDetail(bool shows);
	bool isDetailShown() const { return child("nodePartnerDetail")->isVisible(); }

private:
	void showRows(const std::string &places, const char *picture);

	int faction_ = 0;
};

} // namespace game
