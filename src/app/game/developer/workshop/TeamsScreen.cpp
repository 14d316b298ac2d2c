/*
 * Puts two teams together by taps: a slot opens the hero list, and a tap on a hero changes
 * choice_, from which slots, marks and list are drawn. Slot 0 in choice_ means that none is
 * chosen; real slots count from 1, the arrays behind them from 0. Each change of the choice ends
 * in showChoice(), which also tells the subclass by slotChosen(). A batch's result comes by
 * message and stays in last_ to be shown again.
 */
#include "app/game/developer/workshop/TeamsScreen.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/valueDump.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

#include <cmath>

namespace game::developer {

namespace {

constexpr const char *lines[] = {"nodeTeamAttacker", "nodeTeamDefender"};
constexpr const char *marks[] = {"slectedMarkArmySlotAttacker", "slectedMarkArmySlotDefender"};

} // namespace

TeamsScreen::TeamsScreen(Node &layout, std::vector<HeroData> heroes)
	: basePanel(layout), heroes_(std::move(heroes)), list_(child<ScrollView>("scrollHeros")->as<commonAutoScrollList>())
{
	setIsHidePrePanel(false);
	setHaveTextField(true);
	auto on = [this](const char *button, std::function<void()> act) {
		child<Button>(button)->setCheckReconnect(false);
		child<Button>(button)->setClickCallback(std::move(act));
	};
	on("btnBack", [this] { closePanel(); });
	on("btnFinishEditArmy", [this] { finishChoosing(); });
	on("btnShowLastTest", [this] {
		if (last_)
			showResult(*last_);
	});
	for (Side side : {attacker, defender}) {
		slots_[side] = buildSlots(*child(lines[side]), *child("templateSlot"));
		for (int i = 1; i <= ArmyCountOfTeam; i++)
			slots_[side][size_t(i) - 1]->setHeroClickHandle([this, side, i] { choose(side, i); });
	}
	list_->updateScrollView(
		cellsOf<BattleEmulatorHeroItem>(child("templateNodeHero"), heroes_,
										[this](BattleEmulatorHeroItem &cell, const HeroData &hero, int) {
											cell.child("iconSelect")->setVisible(choice_.heroID() == hero.heroID);
											cell.setClickHandle([this, hero] {
												// Noted before tapHero(), which may change the
												// choice: the slot to draw is the one that was
												// chosen when the tap came.
												Side side = choice_.side;
												int slot = choice_.slot;
												choice_.tapHero(hero);
												drawSlot(side, slot);
												showChoice();
											});
										}),
		{.columns = 5});
	// While this constructor runs, slotChosen() reaches only the empty version here, so a subclass
	// must do its own first update.
	finishChoosing();
}

void TeamsScreen::drawSlot(Side side, int slot)
{
	if (slot)
		slots_[side][size_t(slot) - 1]->initData(choice_.teams.of(side).armyInfos[size_t(slot) - 1]);
}

void TeamsScreen::drawTeams()
{
	for (Side side : {attacker, defender})
		for (int i = 1; i <= ArmyCountOfTeam; i++)
			drawSlot(side, i);
}

void TeamsScreen::choose(Side side, int slot)
{
	child("nodeChooseHero")->setVisible(true);
	choice_.side = side;
	choice_.slot = slot;
	showChoice();
}

void TeamsScreen::finishChoosing()
{
	child("nodeChooseHero")->setVisible(false);
	choice_.slot = 0;
	showChoice();
}

void TeamsScreen::showChoice()
{
	for (Side side : {attacker, defender}) {
		child(marks[side])->setVisible(choice_.slot && choice_.side == side);
		// Only with a slot chosen, for slot 0 would give an index far outside the array.
		if (choice_.slot)
			child(marks[side])->setPositionX(slots_[side][size_t(choice_.slot) - 1]->node.getPositionX());
	}
	list_->renderAgain();
	slotChosen();
}

double TeamsScreen::typedTimes()
{
	auto box = child<EditBox>("editboxTestTimes");
	// Text that is no number counts as 0 and so falls back to 1. Fractions are kept: 2.5 is
	// returned as 2.5.
	double times = Value(box->getString()).toReal(0);
	if (std::isfinite(times) && times >= 1)
		return times;
	box->setString("1");
	return 1;
}

void TeamsScreen::onMessageListener()
{
	listen("MESSAGE_TEST_BATTLE_AI_TEST", [this](const Value &message) {
		log(_name + ":onMsg_BattleAITest(target, data) data\n" + dumpString(message, 10));
		if (!message["battleData"])
			return;
		// The teams are those chosen when the message arrives. last_ is made from a clone of the
		// record, not from the message and choice_ directly.
		last_ = fromRecord<BatchResult>(toRecord(BatchResult{message["battleData"], choice_.teams}).clone());
		child("btnShowLastTest")->setVisible(true);
		showResult(*last_);
	});
}

void TeamsScreen::showResult(const BatchResult &result)
{
	if (auto view = gUIMgr->showTip<BattleEmulatorStatisticsView>())
		view->showStatistics(result);
}

} // namespace game::developer
