/*
 * Shows how an attempt ended and hands the player's choice to the flow that waits for it. The box
 * opens with its result hidden; initData fills it, and does so again when the server's answer for
 * a win comes late. The buttons and navigating back all go through choose, which keeps the first
 * choice and wakes waitForChoice.
 */
#include "app/game/TinyGame/MiniGameDogResultView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/miniGameDogRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MiniGameDogCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<MiniGameDogWinView> winScreen{"MiniGameDogWinView"};
const Screen<MiniGameDogLoseView> loseScreen{"MiniGameDogLoseView"};

ViewRef<MiniGameDogResultView> MiniGameDogResultView::show(bool isWin)
{
	soundAux->playName(isWin ? "sound_battle_success" : "sound_battle_defeat_show");
	if (isWin)
		return gUIMgr->showBox<MiniGameDogWinView>().get();
	return gUIMgr->showBox<MiniGameDogLoseView>().get();
}

ViewRef<MiniGameDogResultView> MiniGameDogResultView::shown(bool isWin)
{
	if (isWin)
		return gUIMgr->get<MiniGameDogWinView>().get();
	return gUIMgr->get<MiniGameDogLoseView>().get();
}

MiniGameDogResultView::MiniGameDogResultView(Node &layout) : touchPanel(layout)
{
	setAutoClose(false); // a finger that has just drawn may still be there
	child<Button>("btnRetry")->setClickCallback([this] { choose(Value::table({{"retry", true}})); });
	child<Button>("btnBack")->setClickCallback([this] { choose({}); });
	// Reads sectionID_ at the tap; initData has set it by then, since it also decides whether the
	// button is seen.
	child<Button>("btnNext")->setClickCallback([this] {
		Value next = Value::table({{"play", miniGameDogRead::getNextSection(sectionID_)}});
		choose(Value::table({{"jumpID", JumpDef::JumpID::MINIGAME_DOG}, {"jumpParam", next}}));
	});
	child<Button>("btnClose")->setClickCallback([this] { choose({}); });
	child("btnNext")->setVisible(false);
	child("nodeResult")->setVisible(false); // until the server has answered
	// Fills the box again if the answer for this section comes after the player was told that
	// nothing was kept. Once a score is there, initData clears the flag and later messages are
	// ignored.
	listen("MESSAGE_MINIGAME_DOG_SECTION_PASS", [this](const Value &late) {
		if (!isToldNotKept_ || late["sectionID"].toInt() != sectionID_)
			return;
		Value record = late.clone();
		record.set("isWin", true);
		initData(record);
	});
}

void MiniGameDogResultView::initData(const Value &record)
{
	sectionID_ = record["sectionID"].toInt();
	// A score in the record is the sign that the server has answered.
	bool isWin = record["isWin"].toBool(), isKept = record.has("score");
	int next = miniGameDogRead::getNextSection(sectionID_);
	bool goesOn = next && ctrl<MiniGameDogCtrl>().isOpen(next);
	child("btnNext")->setVisible(goesOn);
	child("btnBack")->setVisible(!goesOn);
	child("nodeResult")->setVisible(true);
	if (!isWin)
		return;
	// The controller may not have the new score yet, so the greater one counts: 1200 now and 900
	// there gives 1200.
	int best = std::max(record["score"].toInt(), ctrl<MiniGameDogCtrl>().getScore(sectionID_));
	child<Label>("labBest")->setVisible(isKept);
	setLocalString(child<Label>("labBest"), i18nt(155011, {{"num", best}}));
	child("labNotKept")->setVisible(!isKept);
	isToldNotKept_ = !isKept;
	Ref<Node> rewards = child("rowRewards");
	// A second filling must not add to the cells of the first.
	rewards->removeAllChildren();
	for (const Value &item : record["reward"].items()) {
		auto cell = CommonItemBase::create();
		rewards->addChild(Ref<Node>(&cell->node));
		cell->refreshData({.tItemInfo = ItemInfo::from(item)});
		cell->prepareAppearAni();
		cell->showAppearAni();
	}
	child("labAgain")->setVisible(isKept && record["reward"].empty());
}

void MiniGameDogResultView::addNodeScoreForShow(const Ref<Node> &score, Point world)
{
	Ref<Node> place = child("placeScore");
	place->addChild(score);
	// World coordinates become those of the new parent, so the score starts where it was seen; the
	// move then ends at the parent's origin.
	score->setPosition(place->toNode(world));
	score->run(eased(moveTo(0.5, {}), "EaseBackOut"));
	score->run(sequence({scaleTo(0.3, 1.8), scaleTo(0.2, 1.5)}));
}

TabOf<Value> MiniGameDogResultView::tabWaitMakeSelection()
{
	return flow(this, &MiniGameDogResultView::waitForChoice);
}

Flow<Value> MiniGameDogResultView::waitForChoice(Context &c)
{
	// A choice made before anybody waits is returned at once.
	if (!selection_) {
		Call waiting = c.call("wait", g_t::tabError());
		waiting_ = waiting.context;
		co_await waiting;
	}
	co_return selection_.value_or(Value());
}

void MiniGameDogResultView::choose(const Value &selection)
{
	if (selection_)
		return;
	// Kept before the waiting call is stopped, because waitForChoice reads it as soon as it goes
	// on.
	selection_ = selection;
	send("MESSAGE_MINIGAME_DOG_CHOSEN");
	if (waiting_)
		waiting_->stop();
}

} // namespace game
