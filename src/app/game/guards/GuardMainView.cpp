/*
 * Shows the player's troops as a grid of cards, with tabs for the camp and a box for the order.
 * Both controls and the sync messages end in updataList, which fetches the cards, puts them in
 * their places and hands them to the scroll list. places_ carries the order from one call to the
 * next: it is built anew after a tab or order is chosen, or when the number of cards has changed.
 * Requests to raise a troop come in as a message and open the screen for training or for merging.
 */
#include "app/game/guards/GuardMainView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/constdef/GuardDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/guards/GuardTroopsItem.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<GuardMainView> guardMainViewScreen{"GuardMainView"};

using GuardDef::guardSortType;

constexpr int columns = 4;

GuardMainView::GuardMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(2, 981009);
	setTopBarResType({ResourceIDEnum::FOOD, ResourceIDEnum::FEAT});
	child<Button>("btnAtlas")->setClickCallback([] { gUIMgr->showBox("GuardAtlasView"); });
	child<Button>("btnRule")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::GUARD); });
}

void GuardMainView::onInit()
{
	auto showOthers = [this] {
		// With places_ empty its size no longer matches that of a filled list, which makes
		// updataList sort by the new choice instead of keeping the old places.
		places_.clear();
		updataList();
		child<ScrollView>("guardScrollView")->jumpToTop();
	};
	order_->setUppercase();
	order_->initData({{i18nt(383034), int(guardSortType::rarity)},
					  {i18nt(383003), int(guardSortType::level)},
					  {i18nt(383004), int(guardSortType::attributeRare)}},
					 [showOthers](const Value &) { showOthers(); });
	camps_.init({.parent = child("nodeElements"),
				 .selectedIndex = GuardDef::guardCampType::All,
				 .tableChangleCallback = [showOthers](int, auto) { showOthers(); }});
	UIUtil::playScrollTileAction(child<ScrollView>("guardScrollView")->as<commonAutoScrollList>()->getChildrenByUse(),
								 {.colNum = columns});
}

void GuardMainView::onMessageListener()
{
	for (const char *changed : {"MESSAGE_GUARD_TROOPS_SYNC", "MESSAGE_HERO_PARTY_RESET"})
		listen(changed, [this] { updataList(); });
	listen("MESSAGE_GUARD_OPEN_MERGE_VIEW", [](const Value &message) {
		// The content goes on as it came, since Args::from of both screens takes a bare record as
		// well as a table around it.
		gUIMgr->showBox(message["initTag"] == GuardDef::guardTagType::Train ? "GuardResourceView" : "GuardMergeView",
						message["content"]);
	});
}

// What is alike in all that the order asks for stands by its id.
static std::vector<int64_t> rankOf(const GuardTroopsItem::Record &card, int order)
{
	Value row = GuardRead::getGuardBaseCfg(card.troop->troopsID);
	// Ranks are compared in ascending order, so values that should lead when high are negated:
	// rarity 5 becomes -5 and stands before -3. isFree is 0 for a troop in a party, which puts
	// those ahead of the free ones. The unique id at the end settles ties.
	int64_t camp = row["camp"].toInt(), rarity = -row["rarity"].toInt(), level = -int64_t(card.troop->level),
			skill = -row["attributeRare"].toInt();
	int64_t isFree = !card.parties, kind = -int64_t(card.troop->troopsID), id = card.troop->uniqueID;
	if (order == guardSortType::level)
		return {isFree, level, camp, rarity, skill, kind, id};
	if (order == guardSortType::attributeRare)
		return {isFree, skill, camp, rarity, level, kind, id};
	return {isFree, rarity, camp, level, skill, kind, id};
}

void GuardMainView::updataList()
{
	int order = order_->getSelectTag().toInt();
	// Tabs count from 1 and camps from 0: tab 1, also assumed when none is selected, gives 0 and
	// so all camps.
	auto cards = guardCards(camps_.getSelectedIndex().value_or(1) - 1);
	if (places_.size() != cards.size()) {
		std::sort(cards.begin(), cards.end(), [order](auto &a, auto &b) { return rankOf(a, order) < rankOf(b, order); });
		places_.clear();
		for (auto &card : cards)
			places_.emplace(card.troop->uniqueID, int(places_.size()));
	}
	std::sort(cards.begin(), cards.end(),
			  [this](auto &a, auto &b) { return places_[a.troop->uniqueID] < places_[b.troop->uniqueID]; });
	setLocalString(child<Label>("labCount"), i18nt(383035, {{"num", ctrl<GuardCtrl>().getTroopsList().size()}}));
	// Must be read before the cards are moved into the cells below.
	child("txtNobody")->setVisible(cards.empty());
	auto list = child<ScrollView>("guardScrollView");
	auto cells = cellsOf<GuardTroopsItem>(child("guardItem"), std::move(cards), [list](GuardTroopsItem &card, auto &, int) {
		card.setScroll(list);
		card.setTapped(
			[](const GuardTroopsItem::Record &record) { gUIMgr->showBox("GuardAttributeView", toRecord(*record.troop)); });
	});
	list->as<commonAutoScrollList>()->updateScrollView(
		std::move(cells), {.columns = columns, .cellSize = Size{145, 214}, .paddingTop = 8, .paddingBottom = 20});
}

} // namespace game
