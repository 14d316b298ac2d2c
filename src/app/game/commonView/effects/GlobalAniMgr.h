#pragma once

#include "app/common/tabMachine/Tab.h"
#include "app/game/commonView/effects/CollectResAnimator.h"

// What flies over the screens when something is won. Effects of layouts: ZadaDPlayCreatorAnim.
namespace game::GlobalAniMgr {

// Pictures of a resource are thrown out at a point of the parent, fall and fly to a point of the world; arrived() is told once,
// when the first is there. It stands still until play() with unPlay.
//
//	GlobalAniMgr::playCollectResAni(*this, director().scene(), from, to, ResourceIDEnum::GOLD, [this] { refresh(); });
ViewRef<CollectResAnimator> playCollectResAni(const Owner &owner, Node &parent, Point startPos, Point endPos, int64_t resourceID,
											  std::function<void()> arrived = {}, bool unPlay = false);
inline void playMiracleCollectResAni(const Owner &owner, Node &parent, Point startPos, Point endPos, int64_t resourceID,
									 std::function<void()> arrived = {})
{
	playCollectResAni(owner, parent, startPos, endPos, resourceID, std::move(arrived));
}
// The same to the top bar, which takes them in and counts up to the amount. Nothing happens while it doesn't show that resource.
void playResAndTopViewAni(Node &parent, Point startPos, int64_t resourceID, int64_t addToCount);

// Gold coins jump up at a point of the target and fly to another one: `per` at a time, an interval apart, until there have been
// `count`.
void createGoldAni(Node &target, Point startPos, Point endPos, int count = 1000, double interval = 0.05, int per = 10);

// A miracle has multiplied what was won: light falls, and a banner tells which of them it was (1 and up).
void showMiracleAni(int type, int count = 1, double time = 1.2); // so often, so many seconds apart
Tab tabShowMiracleAni(int type, const Ref<Node> &target);        // until it is over; without a node to celebrate as a toast
void stopMiracleAni(bool totaly = false);                        // totaly: what is seen goes as well

} // namespace game::GlobalAniMgr
