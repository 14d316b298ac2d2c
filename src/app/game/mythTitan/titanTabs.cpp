/*
 * Fills the two tabs that tell where the player and his alliance stand in the titan event, and
 * switches the lists below each head. A page hands its lists to the TitanSubPages on its own node,
 * which hides them all and later shows the chosen one. onBeVisible draws what MythTitanCtrl knows
 * already and also asks it for newer ranking data. Messages refresh the head even while the tab is
 * hidden, but the list only while it is visible.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/entryAnimations.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/allianceView/AllianceDetailView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/mythTitan/titanPages.h"
#include "app/game/mythTitan/titanSubPages.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

// The player's tab of the titan event and his alliance's: a head that says where they stand, and three lists below it.
namespace game {

using MythTitanDef::RankType;

using titan::data;

// Pages are numbered from 1, like the buttons, while the vector starts at 0; current() takes off
// the one. So first must lie between 1 and the number of pages.
void TitanSubPages::init(std::vector<TitanSubPage *> pages, int first)
{
	pages_ = std::move(pages);
	for (TitanSubPage *page : pages_)
		page->node.setVisible(false);
	// Set before the buttons are made, because their callback compares with page_ and current()
	// reads it.
	page_ = first;
	// The old list has to be hidden before page_ changes, since current() goes by page_. From 1 to
	// 3: list 1 is hidden, page_ becomes 3, list 3 is activated. A call without a former choice
	// merely records the number.
	buttons_.init({.parent = child("nodeSubTabs"), .selectedIndex = first, .tableChangleCallback = [this](int page, auto former) {
					   if (former && page != page_)
						   current().disactivePage();
					   page_ = page;
					   if (former && node.isVisible()) // else when its tab is seen
						   activate();
				   }});
	for (int page = 1; page <= int(pages_.size()); page++) // tapped again, a page asks for its news
		buttons_.getTableTargetBtns(page)->setClickCallback([this, page] { page == page_ ? activate() : choose(page); });
}

// What lies behind a tab's head grows to its height.
static void growHead(const View &page, double waits)
{
	Ref<Node> ground = View::childOf<Node>(*page.child("nodeHead"), "bgHead");
	// Flattened at once and not after the wait, or the ground would stand there in full until its
	// turn comes.
	ground->setScaleY(0);
	ground->run(sequence({delay(waits), scaleTo(0.2, 1, 1)}));
}

// --- the player's

enum PersonalPage { Stage = 1, Rank, Reward };

mythTitanPagePersonal::mythTitanPagePersonal(Node &on)
	: TitanPage(on), figure_(gameUnitViewsUtils::createAvatarPlayerView()), pages_(node.as<TitanSubPages>())
{
	child("nodeAvatar")->addChild(figure_->getNode());
	// The order must follow PersonalPage, as the number of a button picks the list: Rank is 2, so
	// the ranking goes second.
	pages_->init({&titanStages(*child("nodeStage")), &titanLordRanks(*child("nodeRank")),
				  &titanRewards(*child("nodeReward"), RankType::PERSONAL)},
				 Stage);
}

void mythTitanPagePersonal::onMessageListener()
{
	listen("MESSAGE_MYTHTITAN_PERSONAL_INFO", [this] { showNews(); });
	listen("MESSAGE_MYTHTITAN_MAIN_INFO", [this] {
		// The first message spends isFirstInfo_ whatever the grade is. With a highest grade of 5,
		// a first message with 5 opens the ranking and one with 4 leaves the stages; reaching 5
		// later doesn't move the player to another list. A missing grade becomes 0 and never
		// counts as the highest.
		int grading = data().getGrading().value_or(0);
		if (std::exchange(isFirstInfo_, false) && grading && grading >= MythTitanRead::getBossMaxGrading(data().getTitanID()))
			pages_->choose(Rank); // there is nothing above him but others
		showNews();
	});
	listen("MESSAGE_MYTHTITAN_ATTACK_TEAM_DATA", [this] { showNews(); });
}

void mythTitanPagePersonal::onBeVisible()
{
	// onRestore comes here whichever tab is seen, so a hidden page has to turn back by itself.
	if (!node.isVisible())
		return;
	gameUnitViewsUtils::updateAvatarPlayerView(*figure_); // he may have dressed meanwhile
	showHeader();
	pages_->activate();
	if (!std::exchange(hasAppeared_, true))
		appear();
	data().requestMythBossRankingInfo(RankType::PERSONAL);
}

void mythTitanPagePersonal::showHeader()
{
	int titanID = data().getTitanID(), grading = data().getGrading().value_or(0);
	showTitanGrading(*this, "imgBorder", "imgBadge", titanID, grading);
	if (auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading))
		setLocalString(child<Label>("labGrading"), i18nt(row->name));
	child<Label>("labTotalDamage")->setString(groupThousands(data().getTotalDamage()));
}

// Calls setInfo without its flag, so that news doesn't make the rows come in one by one again.
void mythTitanPagePersonal::showNews()
{
	showHeader();
	if (node.isVisible())
		pages_->current().setInfo();
}

// The badge springs up, then the words come.
void mythTitanPagePersonal::appear()
{
	growHead(*this, 0);
	Ref<Node> badge = child("nodeBadge");
	// The resting place must be read before the badge is moved. With home at a height of 100 it
	// starts at 39, rises to 107 and settles at 100; that takes 0.2 + 0.14 seconds, which is the
	// 0.34 that the words wait.
	Point home = badge->getPosition();
	constexpr double below = 61, beyond = 7;
	badge->setCascadeOpacityEnabledEx(true);
	badge->setOpacity(0);
	badge->setPosition(home.x, home.y - below);
	badge->run(together({fadeIn(0.2), sequence({moveTo(0.2, {home.x, home.y + beyond}), moveTo(0.14, home)})}));
	for (const char *later : {"labGrading", "rowDamage"})
		UIUtil::fadeInShowNode(child(later), {.fadeInTime = 0.2, .delayTime = 0.34});
}

// --- his alliance's

enum AlliancePage { Ranks = 1, Rewards, Members };

mythTitanPageAlliance::mythTitanPageAlliance(Node &on) : TitanPage(on), pages_(node.as<TitanSubPages>())
{
	pages_->init({&titanAllianceRanks(*child("nodeRank")), &titanRewards(*child("nodeReward"), RankType::ALLIANCE),
				  &titanMembers(*child("nodeMember"))},
				 AlliancePage::Members);
}

void mythTitanPageAlliance::onMessageListener()
{
	listen("MESSAGE_MYTHTITAN_ALLIANCE_INFO", [this] {
		int rank = data().getARank();
		// Rank 0 stands for no place, and gets a text instead of a number.
		setLocalString(child<Label>("labARank"), rank ? Value(std::to_string(rank)) : i18nt(900068));
		child<Label>("labADamage")->setString(groupThousands(data().getADamage()));
		if (node.isVisible())
			pages_->current().setInfo();
	});
	listen("MESSAGE_ALLIANCE_TARGETWHOLEINFO", [](const Value &message) {
		AllianceDetailView::Args args = AllianceDetailView::Args::from(message);
		args.hideApplay = true;
		gUIMgr->showBox<AllianceDetailView>(args);
	});
}

// Doesn't look whether the tab is visible; onRestore does so before it calls this.
void mythTitanPageAlliance::onBeVisible()
{
	auto &own = ctrl<AllianceCtrl>();
	alliance::showBadge(*child("badge"), own.getAllianceInfo().flagID, own.getAllianceInfo().patternID);
	if (!std::exchange(hasAppeared_, true))
		appear();
	data().requestMythBossRankingInfo(RankType::ALLIANCE);
	pages_->activate();
}

void mythTitanPageAlliance::onRestore()
{
	if (node.isVisible())
		onBeVisible();
}

void mythTitanPageAlliance::appear()
{
	// This badge drops in: from 40 above its place to 4 below it, then back. Its fade ends at 0.28
	// seconds, when the ground begins to grow, and the rows follow at 0.48, when the ground has
	// its full height. Whoever changes one of these times must shift the later ones too.
	Ref<Node> badge = child("badge");
	Point home = badge->getPosition();
	badge->setCascadeOpacityEnabledEx(true);
	badge->setOpacity(0);
	badge->setPosition(home.x, home.y + 40);
	badge->run(
		sequence({delay(0.14), together({fadeIn(0.14), sequence({moveTo(0.14, {home.x, home.y - 4}), moveTo(0.1, home)})})}));
	growHead(*this, 0.28);
	for (const char *row : {"rowRank", "rowDamage"})
		UIUtil::fadeInShowNode(child(row), {.fadeInTime = 0.2, .delayTime = 0.48});
}

} // namespace game
