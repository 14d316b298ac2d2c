#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/Flow.h"
#include "engine/base/Enum.h"
#include "engine/base/Owner.h"

#include <functional>
#include <vector>

// Shows the player what has been won. The code that got it from the server passes it on here, and is called back when the
// player has seen all of it.
//
//	gameUtil::commonShowReward(*this, {.rewards = content["reward"]}, [this] { refresh(); });
//
// One presentation runs at a time, on the UI context; a new one waits for the end of the one before. Nothing is shown over
// the chat, whose lines tell of it.
namespace game::gameUtil {

ENUM(ViewType,
	 COMMON = 1, // the popup of what was won, a new level, partners, skins
	 REPORT,     // the popup with a text, partners
	 VISIT,      // partners, prisoners, what the judgement brought
	 ROLE,       // the new level with what it brought, partners
	 HEROSKIN);  // nothing

struct Reward {
	Value rewards; // things, as ItemInfo::from() takes them
	int showType = ViewType::COMMON;
	bool integration = true; // the same thing twice is shown once, with both counts
	Value title = {};        // deferred or plain; without one the popup has its own
	bool unSort = false;     // heroes keep their order, and so do things of a plain one
	bool isPlain = false;    // one list without the rare things first: the player has made them himself
	bool hideBlurScreenBG = false, hideRTRendering = false, hidePrePanel = false;
	bool customCloseAni = false; // resources fly to the top bar
	Value describe = {};         // of a report
	Value judgementList = {};    // of a visit: things
	int playerLv = 0;            // of a role
};
void commonShowReward(Reward request);
void commonShowReward(const Owner &owner, Reward request, std::function<void()> backHandle); // called at the end of it
void showIfAny(const Value &rewards);                          // nothing may have come: a second tap brings no more
void showLateReward(const Owner &owner, const Value &rewards); // of a battle whose report comes late
bool isRewardShown();   // a popup of what was won is open; the short tip of a thing then shows no ways to pages
bool isChatInFront();   // then what is won isn't shown
void freeRewardTab();   // ends what is running and what waits, without calling back
void clearBackHandle(); // what is running goes on, but doesn't call back

// Parts of it, for use in other flows; each ends when the player has seen it.
Tab tabPartnerUnlock(int64_t partnerID, int sex = 0); // the partner's story, once, and the welcome
Tab tabIntimateUpLevelListAni(
	const Value &changes); // with each partner: {partnerID, intimateOldLv, intimateNowLv, relationshipReward}
void tabShowGetHeroAndAddition(const Value &rewards); // first the heroes among them, one by one, then all

std::vector<ItemInfo> IntegrationItems(const Value &rewards, bool merges = true);

} // namespace game::gameUtil
