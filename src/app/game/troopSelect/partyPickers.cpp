/*
 * Lets the player choose the heroes, guards or items of a party from a scrolling grid. A shared
 * base takes a PartyDraft, remembers how the party was, and handles confirming, going back and
 * refusals; the three screens on top of it supply candidates, cells and a way to choose. A tap
 * changes the draft, the draft sends its message, and that message makes the open picker draw its
 * list again, so the choosing code doesn't redraw by itself. When the panel goes, a last message
 * tells whether the changes are to be kept.
 */
#include "app/game/troopSelect/partyPickers.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/heroDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/guards/GuardChangeView.h"
#include "app/game/troopSelect/partySlot.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<HeroChangeView> heroes{"HeroChangeView"};

partyPicker::partyPicker(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	child<Button>("btn_complete")->enableClickSound(false); // it depends
	child<Button>("btn_complete")->setClickCallback([this] { confirm(); });
	child<Button>("btnBack")->setClickCallback([this] { onNavigateBack(); }, "sound_common_back");
}

void partyPicker::onInit(const Args &args)
{
	// A draft that is handed in is shared, so its owner works with the same changes. Without one
	// the picker makes its own from the parties of the default type.
	draft = args.draft ? args.draft : std::make_shared<PartyDraft>();
	if (!args.draft)
		draft->parties = ctrl<HeroPartyCtrl>().getHeroPartyByType(draft->partyType);
	// A clone, because the draft's party is changed in place and onNavigateBack has to compare it
	// with its former state.
	saved_ = draft->party().clone();
	isChange_ = false;
	showList();
}

void partyPicker::onMessageListener()
{
	listen("MESSAGE_HERO_PARTY_GROUPCHANGE", [this] { showList(); });
	for (const char *message : heroGrown)
		listen(message, [this] { showList(); });
}

void partyPicker::fillList(const Cells &cells, Size cellSize)
{
	child("nodeNone")->setVisible(cells.count == 0);
	auto *list = child<ScrollView>("srollView")->as<commonAutoScrollList>();
	list->updateScrollView(cells, {.columns = 5, .cellSize = cellSize, .paddingTop = 8});
	// Cleared by the first fill, so the entry animation doesn't run again when a choice redraws
	// the list.
	if (std::exchange(isFirstList_, false))
		UIUtil::playScrollViewAction(list->getChildrenByUse());
}

// More than a question: it plays the sound and shows the text, so it belongs to a tap. Code that
// merely needs to know uses judge directly.
bool partyPicker::refuses(const PartyDraft::Verdict &verdict) const
{
	soundAux->playName(verdict.isRefused ? "sound_common_error" : "sound_team_click_grid");
	if (verdict.isRefused && verdict.text)
		ZadaDShowMsgTip(verdict.text);
	return verdict.isRefused;
}

// Ends the picker with or without the changes. The party is checked when they are to be kept, and
// a refusal shows its text and leaves the panel open. Discarding just sets isChange_ for onDestroy
// to report; saved_ isn't put back here.
void partyPicker::keep(bool changes)
{
	int refusal = changes ? whyNotConfirmed() : 0;
	if (changes)
		refusal ? soundAux->playClickError() : soundAux->playClick();
	if (refusal)
		return ZadaDShowMsgTip(i18nt(refusal));
	isChange_ = changes;
	closePanel();
}

void partyPicker::confirm()
{
	keep(true);
}

void partyPicker::onNavigateBack()
{
	if (draft->party() == saved_)
		return keep(false);
	showCommonMsgTip(*this, {.msg = i18nt(310015),
							 .cancelTxt = i18nt("party_discard"),
							 .callBack = [this] { keep(true); },
							 .cancelHandler = [this] { keep(false); }});
}

void partyPicker::onDestroy(bool, bool)
{
	send("MESSAGE_CHAPTER_CHANGEPARTY_HERO_OVER", {{"isChange", isChange_}});
}

// --- heroes

HeroChangeView::HeroChangeView(Node &layout) : partyPicker(layout), sortKey_(gHeroSortType::power)
{
	for (auto [name, key] : {std::pair("btn_power", int(gHeroSortType::power)),
							 {"btn_star", gHeroSortType::rarity},
							 {"btn_level", gHeroSortType::level}})
		child<Button>(name)->setClickCallback([this, key = key] { sortBy(key); });
	elements_.init({.parent = child("nodeElements"), .tableChangleCallback = [this](int, auto) {
						showList();
						child<ScrollView>("srollView")->as<commonAutoScrollList>()->jumpIndexToTop();
					}});
	elements_.setSelectedIndex(gHeroCampFilterType::All, true);
}

std::vector<HeroPtr> HeroChangeView::candidates() const
{
	return ctrl<heroCtrl>().getHeroArray();
}

void HeroChangeView::sortBy(int key)
{
	sortKey_ = key;
	// showList sorts anew when the number of heroes differs from the remembered order; without
	// this a new key would leave the heroes as they stood.
	forgetOrder();
	showList();
	child<ScrollView>("srollView")->as<commonAutoScrollList>()->jumpIndexToTop();
}

int HeroChangeView::whyNotConfirmed() const
{
	using Type = HeroPartyCtrl::PartyType;
	// 0 means no objection. An empty party is refused for PVP and TOURNAMENT; other types may be
	// kept empty.
	if (draft->heroCount())
		return 0;
	return draft->partyType == Type::PVP ? 310039 : draft->partyType == Type::TOURNAMENT ? 391057 : 0;
}

// Who is in the party stands first, who may not go last.
void HeroChangeView::showList()
{
	for (auto [name, key] : {std::pair("btn_power", int(gHeroSortType::power)),
							 {"btn_star", gHeroSortType::rarity},
							 {"btn_level", gHeroSortType::level}})
		child<Button>(name)->setEnabled(key != sortKey_);
	if (std::exchange(toldKey_, sortKey_) != sortKey_)
		send("MESSAGE_HERO_PARTY_CHANGEHEROSORTTYPE", {{"isPowerSort", sortKey_ == gHeroSortType::power}});
	showPartyAttacks(*this, *draft);
	using Order = std::array<int, 5>;
	std::vector<std::pair<Order, HeroPtr>> sorted;
	for (const HeroPtr &hero : candidates()) {
		int power = heroCtrl::getHeroPower(*hero), rarity = hero->getRarity(), level = hero->getLevel();
		bool isIn = draft->placeOfHero(hero->getHeroID());
		// judge also refuses a hero who stands at another place of the party. He isn't to sink to
		// the end for that, so isIn is looked at first.
		int element = hero->getElement(), barred = !isIn && draft->judge(*hero).isRefused;
		// Arrays compare from the left with the smaller first, so large values are negated to
		// lead: power 900 gives -900, ahead of -100.
		std::map<int, std::array<int, 3>> keys{{gHeroSortType::power, {-power, -level, -rarity}},
											   {gHeroSortType::rarity, {-rarity, -level, -power}},
											   {gHeroSortType::level, {-level, -rarity, -power}}};
		if (draft->limit) { // a fight with rules of its own: elements stand together
			keys[gHeroSortType::power] = {-power, -rarity, element};
			keys[gHeroSortType::rarity] = {-rarity, -power, element};
		}
		auto [first, second, third] = keys[sortKey_];
		// A member with power 100 begins with 0, 0, -100 and precedes a stranger with 900 at 1, 0,
		// -900; a barred one begins with 1, 1 and comes last.
		Order order{!isIn, barred, first, second, third};
		sorted.emplace_back(order, hero);
	}
	// Without a limit row the order is kept while the number of heroes stays the same, so a hero
	// just chosen doesn't jump to the front of the list.
	if (order_.size() != sorted.size() || draft->limit) { // rules may bar others after each choice
		std::stable_sort(sorted.begin(), sorted.end(), [](auto &a, auto &b) { return a.first < b.first; });
		order_.clear();
		for (auto &[order, hero] : sorted)
			order_.emplace(hero->getHeroID(), int(order_.size()));
	}
	std::stable_sort(sorted.begin(), sorted.end(),
					 [this](auto &a, auto &b) { return order_[a.second->getHeroID()] < order_[b.second->getHeroID()]; });
	// All itself gives 0, which filters nothing; an index two above it gives element 2.
	int element = elements_.getSelectedIndex().value_or(gHeroCampFilterType::All) - gHeroCampFilterType::All;
	std::vector<HeroPtr> inOrder;
	shown_.clear();
	for (auto &[order, hero] : sorted)
		if (!element || hero->getElement() == element) {
			inOrder.push_back(hero);
			shown_.push_back(hero->getHeroID());
		}
	FillCell<heroAvatarItem> fill = [this](heroAvatarItem &cell, const HeroPtr &hero, int) {
		PartyDraft::Verdict verdict = draft->judge(*hero);
		int at = draft->placeOfHero(hero->getHeroID());
		// Ticked means in the party, selected means at the present place. A hero at another place
		// is ticked and refused.
		cell.setMark({.isSelected = at && at == draft->place,
					  .isTicked = at != 0,
					  .isRefused = verdict.isRefused,
					  .isRecommended = draft->isRecommended(*hero),
					  .icon = verdict.icon});
		cell.setHandle([this, &cell](const Hero &chosen) {
			if (draft->judge(chosen).isRefused)
				cell.refuse();
			choose(chosen);
		});
	};
	fillList(cellsOf<heroAvatarItem>(child("nodeAvators"), inOrder, fill), {120, 166});
	if (std::exchange(shownPlace_, draft->place) != draft->place) // the player has tapped another one
		jumpToHeroItem(draft->hero(draft->place));
}

void HeroChangeView::jumpToHeroItem(int heroID)
{
	// The list counts from 1, hence the added one. Hero 0 isn't found, so when choose moves on to
	// a free place, the list stays where it is.
	if (auto at = std::ranges::find(shown_, heroID); at != shown_.end())
		child<ScrollView>("srollView")->as<commonAutoScrollList>()->jumpIndexToTop(int(at - shown_.begin()) + 1);
}

void HeroChangeView::choose(const Hero &hero)
{
	if (!refuses(draft->judge(hero)))
		draft->choose(hero);
}

// --- guards and items

namespace {

// A thing to choose: as everywhere, with a line below it.
class ThingCell : public View {
public:
	struct Record {
		int64_t id = 0;
		ItemInfo thing;
		Value text;
		PartyDraft::Verdict verdict;
		bool isSelected = false, isTicked = false;
	};
	explicit ThingCell(Node &row) : View(row) { button->passDrags(); }
	void init(const Record &record, int)
	{
		id = record.id;
		child("CommonItemView")->as<CommonItemView>()->init(record.thing);
		child("CommonItemView")->as<CommonItemView>()->setItemTouchEnabled(false); // a tap chooses
		setLocalString(child<Label>("labText"), record.text);
		child("nodeSelect")->setVisible(record.isSelected);
		child("imgPublicHook")->setVisible(record.isTicked);
		child("CommonItemView")->setColor(record.verdict.isRefused ? Color{110, 110, 110} : Color{255, 255, 255});
		child("CommonItemView")->setCascadeColorEnabledEx(true);
	}
	Ref<Button> button = child<Button>("btnThing");
	int64_t id = 0;
};

} // namespace

// Who can't go stands last.
std::vector<GuardTroopPtr> heroPartyPrinceChangeView::candidates() const
{
	std::vector<GuardTroopPtr> troops = ctrl<GuardCtrl>().getTroopsList();
	// false comes before true, and the stable sort keeps the order of getTroopsList within both
	// groups.
	std::stable_sort(troops.begin(), troops.end(),
					 [this](auto &a, auto &b) { return draft->judge(*a).isRefused < draft->judge(*b).isRefused; });
	return troops;
}

void heroPartyPrinceChangeView::showList()
{
	std::vector<ThingCell::Record> cells;
	int64_t here = draft->troop(draft->place);
	for (const GuardTroopPtr &troop : candidates())
		cells.push_back({troop->uniqueID,
						 {{ResourceTypeEnum::ROYALGUARD, troop->troopsID, 1}},
						 i18nt(332003, {{"lv", troop->level}}),
						 draft->judge(*troop),
						 here == troop->uniqueID,
						 draft->placeOfTroop(troop->uniqueID) != 0});
	FillCell<ThingCell> fill = [this](ThingCell &cell, const ThingCell::Record &record, int) {
		// The record is copied, since cells is gone when the tap comes. Its verdict is that of the
		// last drawing, which a message from the draft renews.
		cell.button->setClickCallback([this, record] {
			if (!refuses(record.verdict))
				choose(record.id);
		});
	};
	fillList(cellsOf<ThingCell>(child("nodeAvators"), cells, fill), {120, 160});
}

void heroPartyPrinceChangeView::choose(int64_t troopUID)
{
	TapGuard::screenHasChanged(); // who has been chosen would leave again
	int at = draft->placeOfTroop(troopUID);
	// Tapping the troop that already stands here takes it away, since id becomes 0. id is fixed
	// now, while the place is read when take runs.
	auto take = [this, id = at == draft->place ? 0 : troopUID] { draft->setTroop(draft->place, id); };
	// The box is needed when the troop would leave a hero at another place: if it stands at 3
	// beside a hero while place 1 is being filled, GuardChangeView opens and take becomes its
	// callback.
	if (!at || at == draft->place || !draft->hero(at))
		return take();
	gUIMgr->showBox<GuardChangeView>({.heroID = draft->hero(at), .callBack = {*this, take}});
}

ItemEditView::ItemEditView(Node &layout) : partyPicker(layout)
{
	for (int at = 1; at <= HeroPartyCtrl::itemPlaces; at++) {
		partySlot &slot = *child("item" + std::to_string(at))->as<partySlot>();
		slot.button->setClickCallback([this, at] {
			if (draft->isItemPlaceClosed(at))
				return ZadaDShowMsgTip(i18nt(140213));
			// Changing place sends no message, so showList is called by hand; setItem, behind the
			// cancel button, does send one.
			draft->place = at;
			showList();
		});
		slot.child<Button>("btnCancel")->setClickCallback([this, at] { draft->setItem(at, 0); });
	}
}

std::vector<int64_t> ItemEditView::candidates() const
{
	std::vector<int64_t> owned = itemRead::getAllBattleItems();
	std::erase_if(owned, [](int64_t itemID) { return !ctrl<PlayerBagCtrl>().getItemNum(itemID); });
	return owned;
}

int64_t ItemEditView::shownCount(int64_t itemID) const
{
	return ctrl<PlayerBagCtrl>().getItemNum(itemID);
}

void ItemEditView::showList()
{
	showPartyItems(*this, *draft, true);
	for (int at = 1; at <= HeroPartyCtrl::itemPlaces; at++)
		childOf<Node>(*child("item" + std::to_string(at)), "btnCancel")->setVisible(draft->item(at));
	std::vector<ThingCell::Record> cells;
	int64_t here = draft->item(draft->place);
	for (int64_t itemID : candidates()) {
		ItemInfo thing{{ResourceTypeEnum::ITEM, itemID, shownCount(itemID)}};
		cells.push_back({itemID, thing, i18nt(ResourceHelper::getName(thing)), draft->judgeItem(itemID), here == itemID,
						 draft->placeOfItem(itemID) != 0});
	}
	FillCell<ThingCell> fill = [this](ThingCell &cell, const ThingCell::Record &record, int) {
		cell.button->setClickCallback([this, record] {
			// A tap on the selected item does nothing, not even a sound; btnCancel takes it away
			// instead.
			if (!record.isSelected && !refuses(record.verdict))
				draft->setItem(draft->place, record.id);
		});
	};
	fillList(cellsOf<ThingCell>(child("nodeAvators"), cells, fill), {120, 160});
}

// index counts from 1; outside the cells in use the result is an empty Ref.
Ref<Node> ItemEditView::getListTargetItem(int index) const
{
	NodeList cells = child<ScrollView>("srollView")->as<commonAutoScrollList>()->getChildrenByUse();
	return index >= 1 && index <= int(cells.size()) ? cells[size_t(index) - 1] : Ref<Node>();
}

Ref<Node> ItemEditView::getTargetItemByItemID(int64_t itemID) const
{
	// Looks through the cells in use, so an item without one gives an empty Ref.
	for (const Ref<Node> &cell : child<ScrollView>("srollView")->as<commonAutoScrollList>()->getChildrenByUse())
		if (cell->as<ThingCell>()->id == itemID)
			return cell;
	return {};
}

const Screen<heroPartyPrinceChangeView> guardsScreen{"heroPartyPrinceChangeView"};
const Screen<ItemEditView> items{"ItemEditView"};

} // namespace game
