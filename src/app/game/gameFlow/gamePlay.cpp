#include "app/game/gameFlow/gamePlay.h"

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Zones.h"

namespace game {

gamePlay *gGamePlay = nullptr;

// Something else is played or shown next, so a game that ends leads nowhere.
static Value isReplaced()
{
	return Value::table({{"isReplaced", true}});
}

void Play::endWith(const ViewRef<basePanel> &screen)
{
	call("screen", flow([this, screen](Context &c) -> Flow<> {
			 co_await c.call("closed", screen->tabWaitClose2());
			 StopPlay(isReplaced());
		 }));
}

// A play that nobody has built yet says so to the player.
Ref<Play> gamePlay::make(const std::string &name, const std::string &className)
{
	auto maker = Play::all().find(className);
	if (maker == Play::all().end()) {
		gUIMgr->showBox(className);
		return {};
	}
	return Ref<Play>(dynamic_cast<Play *>(call(name, maker->second()).context.get()));
}

void gamePlay::startPlay(const std::string &name, const Value &data)
{
	stopPlay(name, isReplaced());
	if (Ref<Play> play = make(name, name))
		play->BeginPlay(data);
}

void gamePlay::stopPlay(const std::string &name, const Value &data)
{
	if (Ref<Play> play = getPlay(name))
		play->StopPlay(data);
	stop(name);
}

bool gamePlay::getIsGameplayBattle() const
{
	return hasSub("battle") || hasSub("TinyGemMatch") || hasSub("TinySaveDog");
}

bool isFighting()
{
	return gGamePlay && (gGamePlay->getIsGameplayBattle() || gGamePlay->hasSub("DuelBattle") || gGamePlay->hasSub("huntBattle"));
}

Ref<Play> gamePlay::createNewBattle(const Value &battleData)
{
	stopBattle(true);
	gGameGuide->onBattleBegin();
	Ref<Play> battle = make("battle", "GameBattle");
	if (battle)
		battle->v.set("battleData", battleData);
	return battle;
}

void gamePlay::enterBattle(const Value &battleData)
{
	if (Ref<Play> battle = getPlay("battle"))
		battle->BeginPlay(battleData);
	else
		log("gamePlay:enterBattle battle is nil");
}

void gamePlay::stopBattle(bool isEnterBattle)
{
	Zone zone("gamePlay:stopBattle");
	if (!isEnterBattle && gBattleMgr)
		gBattleMgr->stopStarting();
	if (!isEnterBattle && gGameCtrl && hasCtrl<BattleBaseCtrl>())
		ctrl<BattleBaseCtrl>().markBattleEnd();
	stop("battle");
	stopBattle_Duel({});
	stopTinyGame_TinyGemMatch(isReplaced());
	stopTinyGame_TinySaveDog(isReplaced());
}

void gamePlay::enterCityView(const ViewRef<basePanel> &cityView, const Tab &tabEnter)
{
	cityView_ = cityView;
	call("enterCity", tabEnter);
}

void gamePlay::leaveCityView()
{
	stop("enterCity");
	cityView_ = {};
}

} // namespace game
