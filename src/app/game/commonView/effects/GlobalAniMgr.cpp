/*
 * Sends pictures of won resources across the screen and starts or stops the miracle banner. The
 * resource flights are left to CollectResAnimator, whose end callback is tied to an owner, while
 * the gold coins are plain sprites that run their own actions and remove themselves. The miracle
 * calls share one MiracleShowView and the sequence it runs on the UI context, so a new call
 * replaces a series that is still going.
 */
#include "app/game/commonView/effects/GlobalAniMgr.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/effects/MiracleShowView.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game::GlobalAniMgr {

// Null for any other resource, which then flies without a sound.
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
	// The end is a point of the world and is converted into the animator's own space, so the
	// animator must already hang in its parent.
	animator->setCollectPosition(endPos);
	// The owner may be gone before the first picture lands; its life is checked then, so that
	// `arrived` doesn't touch a dead object.
	animator->setCollectEndCallBack([life = owner.life(), arrived = std::move(arrived)] {
		if (arrived && !life.expired())
			arrived();
	});
	if (!unPlay)
		animator->play();
	if (const char *cue = dropSound(resourceID))
		soundAux->playName(cue);
	return animator;
}

void playResAndTopViewAni(Node &parent, Point startPos, int64_t resourceID, int64_t addToCount)
{
	auto bar = gUIMgr->get<MainTopView>();
	auto place = bar ? bar->getResIconPosition(resourceID) : std::nullopt;
	// The bar is its own owner here, which is why the callback may hold a bare pointer: it isn't
	// called once the bar is gone.
	if (place)
		playCollectResAni(*bar, parent, startPos, *place, resourceID,
						  [bar = bar.get(), resourceID, addToCount] { bar->startResBtnSwallowAni(resourceID, addToCount); });
}

static Ref<Sprite> goldCoin(Point from, Point to)
{
	constexpr double jumps = 0.5, flies = 0.5, height = 100, spread = 100, lower = 10;
	auto coin = make<Sprite>(publicResourceRead::getResourceIcon(ResourceIDEnum::GOLD), Size{45, 45});
	coin->setPosition(from);
	coin->setRotation(360 * randomReal());
	// Up to 100 to either side and 10 below the start: a random 0.25 lands 50 to the left.
	Point landing{from.x + spread * (2 * randomReal() - 1), from.y - lower};
	// Half a second of jump and half a second of flight; removeSelf then takes the coin out, so
	// nobody has to keep track of it.
	coin->run(sequence({eased(jumpTo(jumps, landing, height), "EaseBackOut"), moveTo(flies, to), removeSelf()}));
	return coin;
}

// Rounds are rounded up, so 25 coins at 10 a time make 3 rounds and 30 coins. The defaults give
// 100 rounds in about 5 seconds. `per` must be above 0, as it divides. Both points are in the
// target's space, because the coins are its children.
void createGoldAni(Node &target, Point startPos, Point endPos, int count, double interval, int per)
{
	target.run(repeat((count + per - 1) / per, sequence({call([&target, startPos, endPos, per] {
															 for (int i = 0; i < per; i++)
																 target.addChild(goldCoin(startPos, endPos));
														 }),
														 delay(interval)})));
}

void showMiracleAni(int type, int count, double time)
{
	// An open banner is started over instead of being opened a second time.
	if (auto shown = gUIMgr->get<MiracleShowView>())
		shown->playAniArray(type, count, time);
	else
		gUIMgr->showTip<MiracleShowView>({type, count, time});
}

// The target only decides between banner and toast; nothing is attached to it. Either way the flow
// ends after two seconds.
Tab tabShowMiracleAni(int type, const Ref<Node> &target)
{
	constexpr int texts = 530018; // and its number
	constexpr double shows = 2;
	return flow([type, target](Context &) -> Flow<> {
		if (target)
			showMiracleAni(type);
		else
			ZadaDShowMsgTip(i18nt(texts + type));
		co_await g_t::delay(shows);
	});
}

void stopMiracleAni(bool totaly)
{
	// This ends the series only: a banner that is already showing stays until its own timer closes
	// it, unless `totaly` is set.
	gUIContext->stop(MiracleShowView::sequence);
	if (totaly)
		gUIMgr->closeByName("MiracleShowView", true);
}

} // namespace game::GlobalAniMgr
