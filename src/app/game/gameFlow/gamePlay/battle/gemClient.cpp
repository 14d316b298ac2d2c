#include "app/game/gameFlow/gamePlay/battle/gemClient.h"

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/gems/GemNode.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"

namespace game {

using BattleDef::OpType;

// --- input

static Value cell(const ClientGem &gem)
{
	return Value::table({{"row", gem.row}, {"col", gem.col}});
}

void gemClient::notifyUserInput(const GemInput &input)
{
	if (gemBoard.isOperation || isBusy() || !input.gemNode1)
		return;
	GemPtr gem = input.gemNode1->gem, gem2 = input.gemNode2 ? input.gemNode2->gem : nullptr;
	if (!gem || (!gem2 && !gem->isSpecial())) // a tap on a plain gem only chooses it
		return;
	gemBoard.isOperation = isInput_ = true;
	if (gem2) {
		swapped_[0] = gem;
		swapped_[1] = gem2;
		call("move", flow(this, &gemClient::swap, gem, gem2));
		sendOperation(OpType::SWAP_GEM, Value::table({{"curGem", cell(*gem)}, {"targetGem", cell(*gem2)}}));
	} else {
		gemBoardView->resetSel();
		sendOperation(OpType::USE_GEM, Value::table({{"curGem", cell(*gem)}}));
	}
}

void gemClient::notifyUserInput(const Value &opParam)
{
	auto node = [&](const char *which) {
		return gemBoardView->getGemNodeByRC(opParam[which]["row"].toInt(), opParam[which]["col"].toInt());
	};
	notifyUserInput(GemInput{node("curGem"), node("targetGem")});
}

Flow<> gemClient::swap(Context &c, GemPtr gem, GemPtr gem2)
{
	co_await c.call("swap", gemBoardView->tabSwapAct(*gem, *gem2));
}

// --- a step of an elimination

Tab gemClient::tabWaitEliminateAttackExecute(const Value &actParam)
{
	return flow([this, actParam](Context &) -> Flow<> {
		while (isBusy())
			co_await g_t::delay(0);
		call("eliminate", flow(this, &gemClient::eliminate, actParam));
	});
}

Flow<> gemClient::eliminate(Context &c, Value actParam)
{
	co_await g_t::delay(0); // whoever has waited for this begins to listen first
	if (!actParam["boomList"]) {
		co_await c.call("refuse", flow(this, &gemClient::refuse));
		co_return;
	}
	if (std::exchange(isInput_, false)) {
		if (swapped_[0])
			gemBoard.exchangeGem(*swapped_[0], *swapped_[1]);
		send("MESSAGE_BATTLE_GEM_INPUT_SUCCESS");
	}
	swapped_[0] = swapped_[1] = nullptr;
	gemBoard.isOperation = true;
	send("MESSAGE_BATTLE_NEW_BOOMFILL");
	auto boomList = gemBoard.applyBoomList(actParam["boomList"]);
	co_await c.call("special", gemBoardView->tabBoomGems(actParam, boomList, actParam["triggerBoomSList"]));
	gemBoard.cleanupAfterBoom();
	send("MESSAGE_BATTLE_GEM_BOOM_STAGE_1", {{"actParam", actParam}});
	if (gemBoardView->flag_isShowBoomGemColEffect)
		gemBoardView->playBoomGemColEffect(boomList);
	co_await c.call("boom", gemBoardView->tabNormalBoomList(boomList));
	send("MESSAGE_BATTLE_GEM_BOOM");
	co_await g_t::delay(0.1);
	auto specialGems = gemBoard.createSpecialGems(actParam["specialGems"]);
	gemBoardView->newSpecialGems(specialGems);
	co_await c.call("fill", tabRefill(actParam["allGemList"]));
	if (!actParam["shuffleMoveList"].empty())
		co_await c.call("shuffle", tabShuffle(0.5, actParam["shuffleMoveList"], actParam["newGemList"]));
	if (actParam["nextBoom"] || actParam["nextBoomAfterShuffle"])
		co_return;
	gemBoard.isOperation = false;
	send("MESSAGE_BATTLE_GEM_INPUT_WAIT", {{"isAutoContinueEliminateTriggered", std::exchange(isAutoContinue_, false)}});
}

// Nothing bursts: the gems go back where they were.
Flow<> gemClient::refuse(Context &c)
{
	if (swapped_[0])
		co_await c.call("back", gemBoardView->tabSwapAct(*swapped_[0], *swapped_[1], true));
	swapped_[0] = swapped_[1] = nullptr;
	isInput_ = gemBoard.isOperation = false;
	send("MESSAGE_BATTLE_GEM_SWAP_FAIL");
	send("MESSAGE_BATTLE_GEM_INPUT_WAIT", {{"isAutoContinueEliminateTriggered", false}});
}

Tab gemClient::tabRefill(const Value &allGemList)
{
	return flow([this, allGemList](Context &c) -> Flow<> {
		auto dropped = gemBoard.gemsDrop();
		auto made = gemBoard.createNewGems(allGemList);
		Tab drop = gemBoardView->tabDropGems(dropped), fresh = gemBoardView->tabNewGems(made);
		co_await c.call("fill", g_t::join(drop, fresh));
		showAgain(gemBoard.follow(allGemList));
	});
}

void gemClient::showAgain(const std::vector<GemPtr> &gems)
{
	for (auto &gem : gems)
		if (auto node = gemBoardView->getGemNodeByGemId(gem->gemId))
			node->init(gem);
}

// --- other changes of the board

Tab gemClient::tabLoadBoard(const Value &allGemList, const Value &gem, const Value &gem2, double chessBoardOpacity)
{
	return flow([=, this](Context &c) -> Flow<> {
		stop("eliminate");
		stop("move");
		isInput_ = isAutoContinue_ = false;
		swapped_[0] = swapped_[1] = nullptr;
		Tab departure = gemBoardView->tabPlayGemDeparture();
		co_await c.call("departure", departure);
		gemBoard.initBoardData(allGemList);
		gemBoard.setHintGemData(gem, gem2);
		gemBoardView->initGemBoard(gemBoard);
		co_await c.call("arrival", gemBoardView->tabPlayGemArrival(chessBoardOpacity));
	});
}

Tab gemClient::tabChangeGemAttribute(const Value &changeList, const Value &allGemList)
{
	return flow([=, this](Context &c) -> Flow<> {
		co_await c.call("change", gemBoardView->tabChangeGems(gemBoard.changeGems(changeList)));
		showAgain(gemBoard.follow(allGemList));
	});
}

Tab gemClient::tabShuffle(double delay, const Value &shuffleMoveList, const Value &newGemList)
{
	return flow([=, this](Context &c) -> Flow<> {
		co_await g_t::delay(delay);
		gemBoard.shuffleBoard(shuffleMoveList);
		co_await c.call("shuffle", gemBoardView->tabShuffleAct());
		showAgain(gemBoard.follow(newGemList));
	});
}

Tab gemClient::tabFillAfterDestruct(const Value &allGemList)
{
	return flow([=, this](Context &c) -> Flow<> {
		gemBoard.cleanupAfterBoom();
		co_await c.call("fill", tabRefill(allGemList));
	});
}

Tab gemClient::tabGemChangeKindType(const Value &gem)
{
	return Tab{{"s1", [=, this] { showAgain(gemBoard.changeGems(Value::list({gem}))); }}};
}

Tab gemClient::tabChangeGemRoundPoints(const Value &gems)
{
	return Tab{{"s1", [=, this] {
					for (auto &gem : gemBoard.changeGems(gems))
						if (auto node = gemBoardView->getGemNodeByGemId(gem->gemId))
							node->updateViewOfRoundPoints();
				}}};
}

Tab gemClient::tabGemSelfDestruct(const Value &gem)
{
	return flow([=, this](Context &c) -> Flow<> {
		GemPtr going = gemBoard.getGemByRC(gem["row"].toInt(), gem["col"].toInt());
		if (!going)
			co_return;
		going->hitPoints = -1;
		co_await c.call("destruct", gemBoardView->tabPlayGemSelfDestruct(going));
	});
}

} // namespace game
