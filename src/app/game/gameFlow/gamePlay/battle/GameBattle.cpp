#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattlePlayer.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/battleActions/BattleAction.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "battle/BattleEnums.h"
#include "battle/BattleServer.h"
#include "battle/BattleTables.h"
#include "battle/BattleThread.h"
#include "engine/files/localSettingRead.h"
#include "engine/window/Window.h"

namespace game {

using BattleDef::OpType;

const Playable<GameBattle> gameBattleEntry{"GameBattle"};

static void tell(const battle::BattleServer::Root &root)
{
	send("MESSAGE_BATTLE_PLAY_ACTION", {{"actionData", root.actionData}, {"actionLog", root.actionLog}});
}

GameBattle::GameBattle() = default;
GameBattle::~GameBattle()
{
	keepScreenOn(false);
}

Ref<GameBattle> GameBattle::current()
{
	return gGamePlay ? gGamePlay->getPlay<GameBattle>("battle") : nullptr;
}

void GameBattle::s1()
{
	call("clock", g_t::schedulerCtrl(*this));
}

void GameBattle::BeginPlay(const Value &battleData)
{
	keepScreenOn(true); // some play by themselves
	music_ = soundAux->getPlayingSelectorInfo().labelName;
	soundAux->loadBattleSheets();
	config_ = std::make_shared<const battle::BattleConfig>(
		battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
	if (developer::isBuild() && localSettings().getItem("Game:CommonGameOption:localBattleThread-bool").toBool())
		thread_ = std::make_shared<battle::BattleThread>(config_);
	else
		rules_ = std::make_unique<battle::BattleServer>(config_);
	gemClient = Ref<game::gemClient>(call<game::gemClient>("gemClient").get());
	gemClient->sendOperation = [this](int opType, const Value &opParam) { sendOperation(opType, opParam); };
	battlePlayer = Ref<BattlePlayer>(call<BattlePlayer>("battlePlayer").get());
	battleServerProxy.setMode(BattleDef::ServerMode::LOCAL_SERVER);
	battleServerProxy.setGameID(gBattleMgr->bdb_GetRandSeed());
	battleServerProxy.setBattlePlayer(battlePlayer.get());
	battleServerProxy.BattleC2SMsg = [this](const Value &message) {
		thread_ ? thread_->BattleC2SMsg(message) : rules_->BattleC2SMsg(message);
	};

	battleView_ = gUIMgr->show<BattleView>();
	if (!battleView_)
		return stop();
	battleView_->init(battleData);
	for (auto &node : battleView_->getNodeListOfNeedChangeScheduler())
		node->setTiming(getScheduler()->getVandoScheduler(), getScheduler()->getActionManager());
	battlePlayer->setBattleView(battleView_);
	if (thread_)
		battleView_->node.schedule([thread = thread_](double) {
			while (auto root = thread->take())
				tell(*root);
		});
	if (ZadaDConfigGet(BattleLogs::setting)) // the rules put their steps into words only when asked
		battleServerProxy.BattleC2SMsg(Value::table({{"msgType", int(battle::BattleMsgType::BATTLE_COMMON_COMMAND)},
													 {"cmdID", int(battle::BattleCommonCommandID::ShowLogSwitch)},
													 {"enable", true}}));
	sendOperation(OpType::NEW_GAME, gBattleMgr->bdb_getGameCfg());
	sendOperation(OpType::START_GAME);
}

int GameBattle::getGemsUntilCast(int64_t manaSpeed) const
{
	constexpr double whole = 10000;
	double perGem = config_->formula(gBattleMgr->bdb_getGameCfg()["formulaBattleType"].toInt()).manaPerGem *
					std::max(0.0, 1 + double(manaSpeed) / whole);
	return perGem > 0 ? static_cast<int>(std::ceil(whole / perGem)) : 0;
}

int64_t GameBattle::getManaOfRound(int64_t manaMax, int64_t manaSpeed) const
{
	int64_t share = config_->formula(gBattleMgr->bdb_getGameCfg()["formulaBattleType"].toInt()).manaPerRound;
	return battle::shareOf(battle::shareOf(manaMax, share), std::max<int64_t>(0, 10000 + manaSpeed));
}

double GameBattle::getGemAttackFactorOfCombo(int combo) const
{
	return config_->formula(gBattleMgr->bdb_getGameCfg()["formulaBattleType"].toInt()).comboFactor(combo) / 10000.0;
}

Value GameBattle::getTargetsOfItem(int itemID) const
{
	Value targets = Value::list();
	auto look = [&](const battle::Battle *battle) {
		for (const battle::Unit *unit : battle ? battle->targetsOfItem(itemID) : std::vector<const battle::Unit *>())
			targets.push(Value::table({{"battleSide", battle::sideName(unit->side)}, {"uniqueID", unit->uniqueID}}));
	};
	thread_ ? thread_->look(look) : look(rules_->battle());
	return targets;
}

void GameBattle::sendOperation(int opType, const Value &opParam)
{
	battleServerProxy.send(Value::table({{"opType", opType}, {"opParam", opParam}}));
}

void GameBattle::setBattleTimeScale(double scale)
{
	getScheduler()->setTimeScale(scale);
	videoMgr->setSpeed(scale);
	if (battleView_)
		battleView_->gemBoardView->dimFlashes(scale > 1);
}

// What the rules have told since the last frame goes out, in its order.
void GameBattle::update(double)
{
	while (auto root = rules_ ? rules_->take() : std::nullopt)
		tell(*root);
}

void GameBattle::final()
{
	videoMgr->setSpeed(1);
	gemClient = nullptr;
	battlePlayer = nullptr;
	if (config_) {
		soundAux->quitBattle();
		if (!music_.empty())
			send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music_}}); // a screen below that has its own plays it over this
	}
	for (const char *screen : {"RewardView", "BattleViewReplacementView"})
		gUIMgr->closeByName(screen, true);
	if (battleView_)
		gUIMgr->close(battleView_, true);
	battleView_ = {};
}

// --- tasks

void GameBattle::callOnBattleWave(std::string_view name, const Tab &tab)
{
	if (auto wave = getTabContextOfBattleWave())
		wave->call(name, tab);
	else
		call(name, tab);
}

void GameBattle::startTaskOnBattleRoundDummy(std::string_view name, const Tab &tab)
{
	if (auto tasks = getSub("roundDummy"))
		tasks->call(name, tab);
	else
		call(name, tab);
}

Tab GameBattle::tabWaitAllTaskOnBattleRoundDummy()
{
	return flow([this](Context &) -> Flow<> {
		for (auto tasks = getSub("roundDummy"); tasks && tasks->hasAnySub();)
			co_await g_t::delay(0);
	});
}

Tab GameBattle::tabNextBattleWave(int)
{
	return Tab{{"s1", [this] {
					stop("wave");
					stop("roundDummy");
					call("roundDummy", Tab{{"event", g_t::empty_event}});
					call("wave", Tab{{"event", g_t::empty_event}});
				}}};
}

Tab GameBattle::tabFinishBattleWave()
{
	return flow([this](Context &c) -> Flow<> {
		co_await c.call("tasks", tabWaitAllTaskOnBattleRoundDummy());
		stop("wave");
	});
}

Tab GameBattle::tabFinishBattleActing()
{
	return tabWaitAllTaskOnBattleRoundDummy();
}

// --- the end

void GameBattle::startFleeBattle()
{
	if (gBattleMgr->getIsGameOver())
		return;
	gBattleMgr->markFailFlee();
	forceLeaveBattle();
}

void GameBattle::forceLeaveBattle()
{
	if (gBattleMgr->getIsGameOver())
		return;
	battlePlayer->markFleeBattle();
	sendOperation(OpType::FLEE);
}

// What still plays stops; only the end is shown.
void GameBattle::doFleeBattleAndClearLogic(const Value &root)
{
	auto view = battleView_;
	stop("wave");
	stop("roundDummy");
	call("flee", flow([this, root, view](Context &c) -> Flow<> {
			 co_await g_t::delay(0);
			 stop("battlePlayer");
			 co_await c.call("gameOver", BattleAction::of(root, view));
		 }));
}

Tab GameBattle::tabSendRebirth()
{
	return Tab{{"s1", [this] { sendOperation(OpType::REBIRTH); }}};
}

Tab GameBattle::tabSendOver()
{
	return Tab{{"s1", [this] { sendOperation(OpType::OVER); }}};
}

} // namespace game
