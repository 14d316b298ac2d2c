/*
 * Shows the ministers in groups by post, filtered by the chosen tab, and moves the list to whoever
 * matters. Groups come from CouncilCtrl through getGroups(); updateCurView() turns them into
 * GroupItem cells, and these lay out hero cards three to a row. The jumps call getGroups() again
 * and compute heights from the same constants as the cells, so the list on screen must have been
 * built for the current page_ beforehand. A promotion rebuilds the list, jumps to the new post and
 * is noted in promoted_; its effect waits for onShow.
 */
#include "app/game/council/CouncilOverviewView.h"

#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/council/CouncilDetailView.h"
#include "app/game/council/CouncilHeroItem.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

const Screen<CouncilOverviewView> councilOverviewViewScreen{"CouncilOverviewView"};

using CouncilConfig::CouncilType;
using CouncilConfig::HeroOptType;

constexpr int cardsPerRow = 3;
constexpr double width = 601, rowHeight = 260, titleHeight = 40, emptyHeight = 200;
constexpr double softEdge = 26; // above a heading: there the list fades out

static int rowsOf(const CouncilCtrl::Group &group)
{
	// Rounds up: seven heroes give (7 + 2) / 3 = 3 rows, and an empty group gives 0.
	return (static_cast<int>(group.heroes.size()) + cardsPerRow - 1) / cardsPerRow;
}

// A post, and below it who holds it, three to a row.
class CouncilOverviewView::GroupItem : public View {
public:
	using Record = CouncilCtrl::Group;
	using View::View;

	static Size measureSize(const Record &group)
	{
		// Seven heroes need 260 * 3 + 40 = 820, while an empty group takes a flat 200 with its
		// title included. Being static, it also serves the jumps, which need the height of a group
		// without having its cell.
		return {width, group.heroes.empty() ? emptyHeight : rowHeight * rowsOf(group) + titleHeight};
	}
	void init(const Record &group, int)
	{
		node.setContentSize(measureSize(group));
		Value post = ctrl<CouncilCtrl>().getPositionCfgForId(group.type);
		child("iconPost")->setVisible(bool(post));
		if (post)
			child<Sprite>("iconPost")->setSpriteFrame(resourceRead::getIcon(post["positionIcon"].toWhole()), false);
		child<Sprite>("bgTitle")->setSpriteFrame(post ? resourceRead::getIcon(post["positionColor"].toWhole()) : "bg_tip_01",
												 false);
		setLocalString(child<Label>("labPost"), i18nt(post ? post["positionName"] : Value(570004)));
		child("labEmpty")->setVisible(group.heroes.empty());
		// An empty group has one of three texts: for a type without a post config, for CONSUL3 and
		// above, and for the other posts.
		int nobody = !post ? 570091 : group.type >= CouncilConfig::CouncilType::CONSUL3 ? 570057 : 570074;
		setLocalString(child<Label>("labEmpty"), i18nt(nobody));
		Ref<Node> cells = child("nodeHeroes");
		// Rows are filled up to three: seven heroes get nine cells, and the last two are drawn as
		// empty places.
		size_t places = static_cast<size_t>(rowsOf(group) * cardsPerRow);
		// Cells are added here and not taken away, so a group item that once held more heroes has
		// spare ones, which the loop below hides.
		while (cells->getChildren().size() < places) {
			Ref<Node> made = loadLayout("CouncilHeroItem");
			made->setAnchorPoint({0.5, 0.5});
			cells->addChild(made);
		}
		for (size_t i = 0; i < cells->getChildren().size(); i++) {
			Ref<Node> cell = cells->getChildren()[i];
			cell->setVisible(i < places);
			if (i >= places)
				continue;
			// Columns stand at -192, 0 and 192. The middle of the first row is at -40 - 130 =
			// -170, that of the second at -430. The cast to double comes before the subtraction
			// because i is unsigned and column 0 minus 1 would wrap.
			cell->setPosition((double(i % cardsPerRow) - 1) * 192, -titleHeight - rowHeight * (double(i / cardsPerRow) + 0.5));
			auto item = cell->as<CouncilHeroItem>();
			item->setScroll(list_);
			item->updateUI(i < group.heroes.size() ? group.heroes[i] : 0);
		}
	}
	void setScroll(const Ref<ScrollView> &list) { list_ = list; }

private:
	Ref<ScrollView> list_;
};

CouncilOverviewView::CouncilOverviewView(Node &layout) : basePanel(layout)
{
	child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
	auto rewards = child<Button>("btnRewards");
	rewards->setClickCallback([] { gUIMgr->showBox("CouncilRewardView"); });
	HintButton::extend(rewards, gHintType::COUNCIL_OFFICALBONUSES);
	child<Button>("btnAttributes")->setClickCallback([] {
		gUIMgr->showBox<CouncilDetailView>({CouncilDetailView::ContentType::Attributes});
	});
	child<Button>("btnDispatch")->setClickCallback([] {
		gUIMgr->showBox<CouncilDetailView>({CouncilDetailView::ContentType::Dispatch});
	});
	// Tab numbers count from 1, so tab n opens pages[n - 1]. ALL comes first and the others follow
	// CouncilPageBtn; the tabs in rowPages have to stand in that order too.
	std::vector<int> pages{CouncilType::ALL};
	for (auto &[button, page] : CouncilConfig::CouncilPageBtn.entries) {
		child(std::string(button))->find<Button>("btnTab")->setLocalTitleText(i18nt(page.text));
		pages.push_back(page.page);
	}
	// The callback takes its own copy of pages, as the local vector is gone by the time a tab is
	// tapped.
	pages_.init({.parent = child("rowPages"), .selectedIndex = 1, .tableChangleCallback = [this, pages](int index, auto) {
					 page_ = pages[size_t(index) - 1];
					 updateCurView();
					 child<ScrollView>("scrollView")->jumpToTop();
				 }});
}

std::vector<CouncilCtrl::Group> CouncilOverviewView::getGroups() const
{
	// Filters a copy. CouncilType::ALL passes through both tests untouched and keeps its empty
	// groups.
	auto groups = ctrl<CouncilCtrl>().getHeroDataList();
	if (page_ == CouncilType::Already)
		std::erase_if(groups, [](auto &group) { return group.type == CouncilType::NOT || group.heroes.empty(); });
	if (page_ == CouncilType::NOT)
		std::erase_if(groups, [](auto &group) { return group.type != CouncilType::NOT; });
	return groups;
}

void CouncilOverviewView::onInit()
{
	pages_.setSelectedIndex(1, true);
	page_ = CouncilType::ALL;
	updateCurView();
	node.after(0.001, [this] { jumpToSomebody(); });
}

void CouncilOverviewView::updateCurView()
{
	auto scroll = child<ScrollView>("scrollView");
	Ref<Node> row = child("_groupItem");
	row->as<GroupItem>();
	auto groups = getGroups();
	child("labNobody")->setVisible(groups.empty());
	Cells cells = cellsOf<GroupItem>(row, std::move(groups));
	// GroupItem::init passes the scroll view on to the hero cards, so a clone must get it as soon
	// as it is made.
	cells.make = [row, scroll](size_t) {
		Ref<Node> made = row->clone();
		made->as<GroupItem>()->setScroll(scroll);
		return made;
	};
	// A list that has cells is refreshed; one without, at first or after a page with no groups,
	// goes through init.
	list_.size() ? list_.refreshList(std::move(cells)) : list_.init(std::move(cells), {.aniTime = 0.8});
}

// --- going to a minister

void CouncilOverviewView::jumpToSomebody()
{
	auto groups = getGroups();
	auto holds = [](auto &&wanted) {
		return
			[wanted](const CouncilCtrl::Group &group) { return std::any_of(group.heroes.begin(), group.heroes.end(), wanted); };
	};
	// The first group with a hero who can be promoted wins, then the first with anybody in it. If
	// there is neither, the list stays put.
	auto found =
		std::find_if(groups.begin(), groups.end(),
					 holds([](int hero) { return ctrl<CouncilCtrl>().getMinisterOptType(hero) == HeroOptType::UPGRADE; }));
	if (found == groups.end())
		found = std::find_if(groups.begin(), groups.end(), [](auto &group) { return !group.heroes.empty(); });
	if (found == groups.end())
		return;
	bool isBelowEmpty = found != groups.begin() && std::prev(found)->heroes.empty(); // which stays in sight, with its name
	// Positions count from 1. A group with one row below an empty one gives 300 + 200 + 26 = 526.
	list_.navigateToIndex(static_cast<int>(found - groups.begin()) + 1,
						  GroupItem::measureSize(*found).height + (isBelowEmpty ? emptyHeight : 0) + softEdge);
}

void CouncilOverviewView::jumpTo(int post, int heroID)
{
	auto groups = getGroups();
	for (size_t i = 0; i < groups.size(); i++)
		if (groups[i].type == post) {
			auto at = std::find(groups[i].heroes.begin(), groups[i].heroes.end(), heroID);
			// Leaves out the rows above the hero's. The fifth of five heroes is in row 4 / 3 = 1,
			// so above is 260 and the list gets 560 - 260 + 26 = 326. A hero who isn't found in
			// the group counts as being in its first row.
			double above = at == groups[i].heroes.end() ? 0 : rowHeight * double((at - groups[i].heroes.begin()) / cardsPerRow);
			list_.navigateToIndex(static_cast<int>(i) + 1, GroupItem::measureSize(groups[i]).height - above + softEdge);
			return;
		}
}

void CouncilOverviewView::forHero(int heroID, const std::function<void(CouncilHeroItem &)> &what) const
{
	// Reaches the cards in cells that the list has in use; for a hero without one, nothing is
	// called. Hidden spare cards still hold their last hero, hence the test for visibility.
	for (const Ref<Node> &group : list_.getChildrenByUse())
		for (const Ref<Node> &cell : group->find("nodeHeroes")->getChildren())
			if (auto item = cell->has<CouncilHeroItem>(); item && cell->isVisible() && item->getMinisterID() == heroID)
				return what(*item);
}

void CouncilOverviewView::onMessageListener()
{
	listen("MESSAGE_COUNCIL_DATA_UPDATE_ONE", [this](const Value &message) {
		forHero(message["ministerID"].toInt(), [](CouncilHeroItem &item) { item.reUpdateUI(); });
	});
	listen("MESSAGE_COUNCIL_DATA_UPGRADE", [this](const Value &message) {
		if (page_ == CouncilType::NOT) // who has a post now stands on the others
			pages_.setSelectedIndex(1);
		// jumpTo() counts positions in the new groups, so the list has to be rebuilt from them
		// first.
		updateCurView();
		jumpTo(message["type"].toInt(), message["heroID"].toInt());
		promoted_.push_back(message["heroID"].toInt());
	});
}

void CouncilOverviewView::onShow(bool)
{
	// promoted_ is emptied as it is read, so an effect isn't repeated at the next show.
	for (int heroID : std::exchange(promoted_, {}))
		forHero(heroID, [](CouncilHeroItem &item) { item.updateHeroUpLevel(); });
}

Ref<Node> CouncilOverviewView::gameGuide_getTarget(const std::string &item)
{
	if (item != "rise")
		return basePanel::gameGuide_getTarget(item);
	Ref<Node> target;
	// Follows the controller's order, whatever page is open. If a hero who can rise has no card in
	// use, target stays empty and the search passes to the next one.
	for (const CouncilCtrl::Group &group : ctrl<CouncilCtrl>().getHeroDataList())
		for (int heroID : group.heroes)
			if (!target && ctrl<CouncilCtrl>().getMinisterOptType(heroID) == HeroOptType::UPGRADE)
				forHero(heroID, [&](CouncilHeroItem &cell) { target = cell.child("btnTouch"); });
	return target;
}

} // namespace game
