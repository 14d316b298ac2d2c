/*
 * Lets resource icons fly to a point with a matching sound, and shows or stops the miracle
 * display. playResAndTopViewAni builds on playCollectResAni: it asks the top bar for the end point
 * and starts the bar's own animation once the icons have been collected.
 */
#include "app/game/commonView/GlobalAniMgr.h"

#include "app/common/read/publicResourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/MiracleShowView.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/node/Director.h"
#include "server/ServerEnum.h"

namespace game::GlobalAniMgr {

// Null stands for a resource without a sound of its own; the caller then plays none.
static const char *dropSound(int64_t resourceID)
{
	switch (resourceID) {
	case ResourceIDEnum::GOLD: return "sound_collect_coin_drop";
	case ResourceIDEnum::FOOD: return "sound_collect_cereals_drop";
	case ResourceIDEnum::FEAT: return "sound_collect_soldier_drop";
	default: return nullptr;
	}
}

ViewRef<CollectResAnimator> playCollectResAni(const Owner &owner, Node &parent, Point startPos, Point endPos, int64_t resourceID,
											  std::function<void()> arrived, bool unPlay)
{
	constexpr int aboveAll = 10000;
	auto animator = CollectResAnimator::create(parent, startPos,
											   {.spriteFrameName = publicResourceRead::getResourceIcon(resourceID),
												.spriteSize = Size{45, 45},
												.dropLeast = 120,
												.dropMost = 140,
												.originVelocity = {70, 100},
												.gravity = 200,
												.collectTime = 0.7,
												.expriedTime = 0.38,
												.emitTime = 0.4,
												.bounceRate = 0.18},
											   aboveAll);
	animator->setCollectPosition(endPos);
	// The end callback can run after the owner has gone, so it checks the owner's life first. That
	// check is what lets playResAndTopViewAni capture the bar as a raw pointer.
	animator->setCollectEndCallBack([life = owner.life(), arrived = std::move(arrived)] {
		if (arrived && !life.expired())
			arrived();
	});
	// With unPlay the caller starts the returned animator itself; the sound below is played at
	// once in either case.
	if (!unPlay)
		animator->play();
	if (const char *cue = dropSound(resourceID))
		soundAux->playName(cue);
	return animator;
}

void playResAndTopViewAni(Node &parent, Point startPos, int64_t resourceID, int64_t addToCount)
{
	auto bar = gUIMgr->get<MainTopView>();
	// Without an open top bar, or without a position for this resource in it, nothing flies and
	// nothing is heard.
	auto place = bar ? bar->getResIconPosition(resourceID) : std::nullopt;
	if (place)
		playCollectResAni(*bar, parent, startPos, *place, resourceID,
						  [bar = bar.get(), resourceID, addToCount] { bar->startResBtnSwallowAni(resourceID, addToCount); });
}

void showMiracleAni(int type, int count, double time)
{
	if (auto shown = gUIMgr->get<MiracleShowView>())
		shown->playAniArray(type, count, time);
	else
		gUIMgr->showTip<MiracleShowView>({type, count, time});
}

void stopMiracleAni(bool totaly)
{
	gUIContext->stop(MiracleShowView::sequence);
	if (totaly)
		gUIMgr->closeByName("MiracleShowView", true);
}

} // namespace game::GlobalAniMgr
