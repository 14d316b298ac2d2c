/*
 * Queues the roots of action trees as messages bring them and starts them when those before allow
 * it. playAction() preprocesses a root and appends it, scan() starts what may start, and the end
 * of a root lowers its counter and scans again, so the queue drives itself. setBattleView() has to
 * come before the first message, because preprocessing reaches for the view.
 */
#include "app/game/battleView/BattlePlayer.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/battleActions/BattleAction.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Zones.h"

namespace game {

using BattleDef::ActPlayType, BattleDef::ActType;

void BattlePlayer::s1()
{
	// recordOp() and the getters of the logs use logs_ unchecked, so they may be called only once
	// this step has run.
	logs_ = std::make_unique<BattleLogs>(g_gameFlow->now(), gBattleMgr->bdb_GetRandSeed(), gBattleMgr->bdb_GetWaveIndex());
	registerMsg("MESSAGE_BATTLE_PLAY_ACTION", [this](const Value &message) { playAction(message); });
}

void BattlePlayer::setBattleView(const ViewRef<BattleView> &view)
{
	battleView_ = view;
	battlePreprocess_.setBattleView(view);
}

void BattlePlayer::playAction(const Value &message)
{
	Zone zone("BattlePlayer:PlayAction");
	Value root = message["actionData"];
	if (std::string_view told = message["actionLog"].text(); !told.empty())
		logs_->recordAction(std::string(told));
	battlePreprocess_.preprocess(root);
	// After a flight the end isn't queued, but it has been preprocessed like any other root.
	if (flag_isFleeBattle_ && root["actType"] == int(ActType::GAME_OVER)) {
		GameBattle::current()->doFleeBattleAndClearLogic(root);
		return;
	}
	subActions_.push_back(root);
	scan();
}

void BattlePlayer::scan()
{
	while (actionIndex_ < subActions_.size() && !cs_) {
		Value root = subActions_[actionIndex_];
		auto row = BattleDef::ActTypeConfig(root["actType"].toInt());
		bool isAlone = row && row->actPlayType == ActPlayType::SEQUENCE;
		// The index stays, so nothing behind overtakes this root. Of parallel, parallel, alone,
		// parallel the first two start, the third waits until both have ended, and the last until
		// the third has.
		if (isAlone && cp_)
			return;
		actionIndex_++;
		if (row)
			start(root, isAlone);
		else
			reportOnce("battle action " + root["actType"].dump(),
					   "a battle action of an unknown kind: " + root["actType"].dump());
	}
}

// One that takes long is reported, and played to its end all the same.
void BattlePlayer::start(const Value &root, bool isAlone)
{
	int &playing = isAlone ? cs_ : cp_;
	playing++;
	size_t index = actionIndex_;
	bool isPlayersTime = root["actType"] == int(BattleDef::ActType::GAME_OVER) ||
						 root["actType"] == int(BattleDef::ActType::REBIRTH_CHECK); // they ask him
	call("root" + std::to_string(index), Tab{{"s1",
											  [=, this](Context &c) {
												  Zone zone("BattlePlayer:tabPlayOneAction s1");
												  c.call("s2", BattleAction::of(root, battleView_));
												  if (isAlone && c.hasSub("s2") && !isPlayersTime)
													  c.after(BattleDef::TimeOutCfg::TIME_ROOT_ACTION, [=] {
														  log("action超时了:" + root["actType"].dump() +
															  ", actionIndex = " + std::to_string(index) + " " + root.dump(10));
													  });
											  }},
											 {"s3", [=, this](Context &c) {
												  (isAlone ? cs_ : cp_)--;
												  // Only after the counter is lowered, or a root
												  // waiting for it would still find it taken.
												  scan();
												  c.stop();
											  }}});
}

void BattlePlayer::dumpActionTree() const
{
	log("打印根节点开始------ " + std::to_string(subActions_.size()));
	// Roots of unknown kinds are skipped but keep their number.
	for (size_t i = 0; i < subActions_.size(); i++)
		if (auto row = BattleDef::ActTypeConfig(subActions_[i]["actType"].toInt()))
			log(std::to_string(i + 1) + "." + row->name);
	log("打印根节点结束------");
}

} // namespace game
