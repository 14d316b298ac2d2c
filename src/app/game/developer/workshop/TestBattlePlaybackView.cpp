/*
 * Turns a written battle back into one that can be entered, and does its operations one by one as
 * their rows are tapped. The file's operations become a commandList inside the battle data; load()
 * starts the battle and opens this view again, which then finds the list through
 * playback::current(). Without a list the view unfolds the panel for the path, otherwise the one
 * with the steps.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/util/serialize.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/developer/workshop/Playback.h"
#include "app/game/developer/workshop/overBattle.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "server/BattleEnum.h"

namespace game::developer {

using BattleDef::OpType;

Value playback::PVP_MakeBattleDataWithBattlePlaybackFile(const std::string &path)
{
	Value gameCfg, commandList = Value::list();
	int revivals = 0;
	// Each line holds one operation. The lines NEW_GAME, START_GAME, USE_ITEM, REBIRTH, FLEE and
	// OVER give a commandList of two, USE_ITEM and FLEE, and one revival. A later NEW_GAME
	// replaces the settings of an earlier one.
	for (const std::string &line : files().readLines(path)) {
		Value operation = util::unserialize(line);
		int opType = operation["opType"].toInt();
		if (opType == OpType::NEW_GAME)
			gameCfg = operation["opParam"];
		else if (opType == OpType::REBIRTH)
			revivals++;
		else if (opType && opType != OpType::START_GAME && opType != OpType::OVER) // which come by themselves
			commandList.push(Value::table({{"opType", opType}, {"opParam", operation["opParam"]}}));
	}
	// Both sides are needed for a battle; a file without a NEW_GAME line ends here too, and load()
	// then does nothing.
	if (!gameCfg["attacker"] || !gameCfg["defender"])
		return {};
	return Value::table({{"battleType", BattleTypeEnum::LOCAL_GUIDE},
						 {"sectionID", gameCfg["sectionID"]},
						 {"isLocal", true},
						 {"revivals", revivals},
						 {"gameCfg", gameCfg},
						 {"battlePlaybacData", Value::table({{"commandList", commandList}})}});
}

Value playback::current()
{
	return GameBattle::current() ? gBattleMgr->getBattleData()["battlePlaybacData"] : Value();
}

namespace {

// Enters a battle that has been written down, and then lists its operations: a tap does one as the player has done it.
class TestBattlePlaybackView : public overBattle {
public:
	explicit TestBattlePlaybackView(Node &layout) : overBattle(layout)
	{
		steps_ =
			MovablePanel::add<MovableList>(node, {0, screen.height - 80}, {.title = "战斗回放步骤", .contentSize = {1260, 300}});
		file_ = MovablePanel::add(node, {0, screen.height - 440}, {.title = "加载回放文件", .contentSize = {2000, 140}});
		auto path = MovablePanel::box(*file_->nodeContent, {320, -30}, {630, 46}, "回放文件路径");
		path->setMaxLength(1000);
		MovablePanel::button(
			*file_->nodeContent, {160, -95}, {300, 60}, "加载并回放", [path] { load(path->getString()); }, "btn_public_27.png",
			28);
		record_ = playback::current();
		bool hasSteps = bool(record_["commandList"]);
		file_->setPanelContentVisible(!hasSteps);
		steps_->setPanelContentVisible(hasSteps);
		if (hasSteps)
			showSteps(0, true);
	}

private:
	static void load(const std::string &path)
	{
		Value battleData = playback::PVP_MakeBattleDataWithBattlePlaybackFile(path);
		if (!battleData)
			return;
		if (gBattleMgr->isBattleRunning())
			return ZadaDShowMsgTip("请先结束当前战斗");
		// The flow is handed to gGamePlay and holds only the battle data, because it closes this
		// very view as its first step.
		gGamePlay->call("startCustomBattle", flow([battleData](Context &) -> Flow<> {
							gUIMgr->closeByName("TestBattlePlaybackView");
							gBattleMgr->StartPVEBattle(battleData);
							// Waits for the battle's view, but gives up when the battle stops
							// running, or it would wait forever.
							while (gBattleMgr->isBattleRunning() && !gUIMgr->getByName("BattleView"))
								co_await g_t::delay(0);
							co_await g_t::delay(1);
							// Asked again after the delay, since the battle may have ended
							// meanwhile.
							if (GameBattle::current())
								gUIMgr->showTip("TestBattlePlaybackView");
						}));
	}

	void showSteps(size_t current, bool scrollsToTop = false) // from 1; 0: none is marked
	{
		std::vector<MovableList::Row> rows;
		// Counts from 1, as the step goes straight to at() in choose().
		for (size_t i = 1; i <= record_["commandList"].size(); i++)
			rows.push_back(
				{{"播放步骤——" + std::to_string(i) + (i == current ? " [**** 当前 ****]" : "")}, [this, i] { choose(i); }});
		steps_->show(std::move(rows), scrollsToTop);
	}

	void choose(size_t step)
	{
		Value command = record_["commandList"].at(int64_t(step));
		// Noted, and the row marked, before the battle's view is looked for, so both happen even
		// when there is none.
		record_.set("currentCommand", command);
		showSteps(step);
		auto view = gUIMgr->get<BattleView>();
		if (!view)
			return;
		switch (int opType = command["opType"].toInt()) { // what the player's own ways aren't needed for
		// These four are sent straight to the battle, with a clone of the parameters, so that the
		// record's own aren't handed over. The others are replayed through the view's autoBattle.
		case OpType::FLEE:
		case OpType::USE_ITEM:
		case OpType::GM_PROP_CHANGE:
		case OpType::GM_BUFF_CHANGE: GameBattle::current()->sendOperation(opType, command["opParam"].clone()); break;
		default: view->autoBattle->replayOpCmd(command);
		}
	}

	ViewRef<MovableList> steps_;
	ViewRef<MovablePanel> file_;
	Value record_;
};

const Screen<TestBattlePlaybackView> testBattlePlaybackViewScreen{"TestBattlePlaybackView", "workshopOverlay"};

} // namespace

} // namespace game::developer
