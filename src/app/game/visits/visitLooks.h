#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/basePanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"

// What several screens of visits show, on nodes of the same names.
namespace game::visits {

Value nameWithLevel(int areaID, int level); // "Market Lv3", a deferred text

// How far something has come on its way to the next step: a bar that is full at the last one, and a text on it.
void showProgress(const View &on, const char *bar, const char *label, int64_t value, int64_t need, bool isLast);
void showAreaProgress(const View &on, int areaID); // progressBuild, labProgress
// The same, but it comes from where it was before it gained so much, where it stands for a while if wanted. Then, or at once when
// nothing moves, comes arrived().
void growArea(const View &on, int areaID, int64_t gain, const std::string &task, std::function<void()> arrived = {},
			  double wait = 0);

Value partnerName(int64_t partnerID, int sex = 0);
struct Affection { // with a partner: closeness once they share the royal life, favour until then
	bool isGet = false;
	int level = 1;
	int64_t value = 0, need = 0; // need 0: nothing is above it
};
Affection affectionOf(int64_t partnerID);

Tab tellStory(const VisitResult &result);  // what a partner tells at that visit, if anything
Tab paintStory(const VisitResult &result); // its pictures, for who shows something else first
Tab tellStories(const VisitBatch &visits); // what partners have told at all of them
std::vector<ItemInfo> judgementOf(const std::vector<VisitSpecial> &special);

// Restores the strength for visits with royal summons, or leads to where there are some.
void onVisitOrderAdd(const Owner &owner, bool isInArea = false);

ViewRef<basePanel>
showStage(const VisitReward::Intimacy &closer); // what a new level of closeness brings; nothing when there is none
// One popup after the other for areas that have prospered. Afterwards, however it ends, finished() is called.
void showLevelUps(std::vector<VisitLevelUp> levelUps, double pause, std::function<void()> finished = {});
// The same, after those, for partners who have come closer: their new stage, unless it has been seen, then the families that have
// risen by it.
void showCloser(std::vector<VisitReward::Intimacy> met, bool isStageSeen = false);
inline constexpr const char *levelUpTask = "tabVisitBuildingLevelUp", *closerTask = "tabVisitFamilyClanChange",
							*searchTask = "tabVisitBuildingAni", *storyTask = "tabVisitStories";

} // namespace game::visits
