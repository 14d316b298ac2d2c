#pragma once

#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"

// What the alliance's screens share. Each finds nodes of the same names in whatever layout it is given.
namespace game::alliance {

void showBadge(const Node &on, int flagID, int patternID); // imgBaseMap, imgPattern

// An alliance in a row of a list; what the row lacks is left out.
class AllianceInfoItem : public View {
public:
	using View::View;
	void initAllianceItem(const AllianceInfo &info);
};

// A member's head, name, level, trophies and position. btnPlayerDetail opens his profile.
class AllianceMemberInfoItem : public View {
public:
	explicit AllianceMemberInfoItem(Node &on);
	void initPlayerItem(const AllianceMemberInfo &member);

private:
	int64_t uid_ = 0;
};

// The alliance's steward, who says something when she is tapped; at once, if she likes.
ViewRef<gameUnitBaseView> showHousekeeper(const Ref<Node> &on, const Value &text, bool speaksAtOnce = false,
										  Point bubble = {70, 330});

int64_t secondsSince(int64_t moment);
void showFirstReward(const Value &reward); // of the first alliance, which is the player's once he has seen it

} // namespace game::alliance
