#include "app/game/troopSelect/troopSelectBase.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/lists/GestureLayer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/troopSelect/partyPickers.h"
#include "app/game/troopSelect/partySlot.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

using PartyType = HeroPartyCtrl::PartyType;

constexpr int places = HeroPartyCtrl::places, itemPlaces = HeroPartyCtrl::itemPlaces;

static std::string numbered(const char *name, int number)
{
	return name + std::to_string(number);
}

troopSelectBase::troopSelectBase(Node &layout) : topBarPanel(layout), powerColor_(child<Label>("labPower")->getTextColor())
{
	child<Button>("btnChallenge")->setClickCallback([this] { fight(); }, "sound_common_confirmed");
	child<Button>("btnStrongest")->setClickCallback([this] { chooseStrongest(); });
	child<Button>("btnPrevious")->setClickCallback([this] { turnPage(-1); });
	child<Button>("btnNext")->setClickCallback([this] { turnPage(1); });
	child<Button>("btnPartyRename")->setClickCallback([this] {
		gUIMgr->showBox("HeroPartyRename", Value::table({{"partyType", draft_->partyType}, {"group", draft_->group}}));
	});
	createGestureLayer(*child("nodePages"),
					   {.swipLeftHandler = [this] { turnPage(-1); }, .swipRightHandler = [this] { turnPage(1); }});
	for (int at = 1; at <= places; at++) {
		Ref<Node> place = child(numbered("place", at));
		auto button = place->find<Button>("btnPlace");
		button->passDrags(); // a swipe over the heroes turns the page
		button->setClickCallback([this, at] { tapHero(at); });
		place->find<Button>("btnCancel")->setClickCallback([this, at] { draft_->setHero(at, 0); });
		child(numbered("guard", at))->as<partySlot>()->button->setClickCallback([this, at] { tapGuard(at); });
	}
	for (int at = 1; at <= itemPlaces; at++)
		child(numbered("item", at))->as<partySlot>()->button->setClickCallback([this, at] {
			if (draft_->isItemPlaceClosed(at))
				ZadaDShowMsgTip(i18nt(140213));
			else
				openPicker(Sheet::items, at);
		});
}

void troopSelectBase::init(const Choice &choice)
{
	choice_ = choice;
	setTopBarStyle(3, choice.title ? choice.title : i18nt(choice.arrayLimitID ? 310038 : 132211));
	if (!choice.cost.empty())
		setTopBarResType({choice.cost.front().id});
	child<Sprite>("bgField")->setSpriteFrame(choice.scene.empty() ? "bg_battle_meadow" : choice.scene, false);
	onResize();
	child("btnChallenge")->setVisible(choice.hasFight);
	showCost();
	child("btnStrongest")->setVisible(!choice.blockEdit);
	loadParties();
	showAll();
}

void troopSelectBase::showCost()
{
	showPrice(*child<Button>("btnChallenge"), cost().empty() ? Cost() : Cost(cost().front()));
}

// Not before it stands there: the heroes to choose from would lie beneath it.
void troopSelectBase::onShow(bool first)
{
	if (first && choice_.selectHeroPos)
		tapHero(choice_.selectHeroPos);
}

// --- whose heroes they are: the player's own

const char *troopSelectBase::sheetOf(Sheet kind) const
{
	return kind == Sheet::heroes ? "HeroChangeView" : kind == Sheet::guards ? "heroPartyPrinceChangeView" : "ItemEditView";
}
HeroPtr troopSelectBase::heroOf(int heroID) const
{
	return ctrl<heroCtrl>().getHeroInfoByID(heroID);
}
GuardTroopPtr troopSelectBase::troopOf(int64_t uid) const
{
	return ctrl<GuardCtrl>().getTroopsItemByID(uid);
}
std::vector<HeroPtr> troopSelectBase::strongest() const
{
	return ctrl<heroCtrl>().getStrongestHeroes(1000);
}

std::vector<GuardTroopPtr> troopSelectBase::strongestGuards() const
{
	std::vector<GuardTroopPtr> guards = ctrl<GuardCtrl>().getTroopsList();
	std::ranges::stable_sort(guards, std::greater(), [](const GuardTroopPtr &troop) {
		return GuardRead::getGuardLevelUpSingleCfg(troop->troopsID, troop->level)["power"].toInt();
	});
	return guards;
}

void troopSelectBase::loadParties()
{
	auto &parties = ctrl<HeroPartyCtrl>();
	PartyDraft &draft = *draft_;
	draft.partyType = choice_.partyType;
	draft.limit = choice_.arrayLimitID ? gConfig->getServerConfig("array_limit", choice_.arrayLimitID, true) : Value();
	draft.filterHeroList = Value::table();
	for (auto [heroID, reason] : choice_.filterHeroList.entries()) // ids from files are texts
		draft.filterHeroList.set(heroID.toWhole(), reason);
	draft.ruleType = choice_.ruleType;
	draft.sectionID = choice_.battle["sectionID"].toInt();
	draft.group = std::max(choice_.selectGroupID, 1);
	if (draft.limit) {
		draft.partyType = PartyType::ACTIVE;
		draft.parties = Value::table({{1, parties.getLimitParty(choice_.arrayLimitID)}});
		draft.group = 1;
	} else {
		draft.parties = parties.getHeroPartyByType(draft.partyType);
		if (!choice_.selectGroupID && draft.partyType == PartyType::CUSTOMIZE)
			draft.group = parties.getUseBattlePartyGroupID(choice_.battleType);
	}
	bool isNew = !draft.heroCount();
	draft.prepare();
	if (draft.limit && isNew) { // a proposal
		draft.fill(ctrl<heroCtrl>().getStrongestHeroes(1000));
		draft.post(strongestGuards());
	}
	saved_ = draft.parties.clone();
}

void troopSelectBase::reload()
{
	choice_.selectGroupID = draft_->group;
	loadParties();
	showAll();
}

void troopSelectBase::onMessageListener()
{
	listen("MESSAGE_HERO_PARTY_GROUPCHANGE", [this] { showAll(); });
	listen("MESSAGE_CHAPTER_CHANGEPARTY_HERO_OVER",
		   [this](const Value &message) { onPickerClosed(message["isChange"].toBool()); });
	listen("MESSAGE_HERO_PARTY_CHANGEHEROSORTTYPE", [this](const Value &message) {
		isPowerSort_ = message["isPowerSort"].toBool();
		showAll();
	});
	listen("MESSAGE_HERO_PARTY_RESET", [this](const Value &message) {
		if (message["partyType"] == draft_->partyType && !isPicking())
			reload();
	});
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { showCost(); });
	listen("MESSAGE_GUARD_TROOPS_SYNC", [this] { showAll(); });
	for (const char *message : heroGrown)
		listen(message, [this] { showAll(); });
}

void troopSelectBase::onRestore()
{
	unlock();
	reload();
}

void troopSelectBase::onResize()
{
	constexpr double land = 650, sheet = 596; // the picture's upper part, and what lies below it on the screen
	Ref<Node> field = child("bgField");
	Size screen = node.getContentSize();
	field->setScale(std::max({1.0, screen.width / field->getContentSize().width, (screen.height - sheet) / land}));
}

// --- what is seen

void troopSelectBase::showAll()
{
	bool hasMoreHeroes = !choice_.blockEdit && draft_->hasRoomFor(strongest());
	for (int at = 1; at <= places; at++)
		showPlace(at, hasMoreHeroes);
	showThings();
	showNumbers();
	bool isPicking = this->isPicking(), hasPages = pageCount() > 1;
	child("nodeDown")->setVisible(!isPicking);
	child("nodeParty")->setVisible(!isPicking && !draft_->limit);
	child("btnPrevious")->setVisible(hasPages);
	child("btnNext")->setVisible(hasPages);
	child("btnPartyRename")->setVisible(hasPages);
	child("labPartyName")->setVisible(hasPages || draft_->partyType == PartyType::CUSTOMIZE);
	setLocalString(child<Label>("labPartyName"), ctrl<HeroPartyCtrl>().getPartyName(draft_->partyType, draft_->group));
	child("nodeLimit")->setVisible(!isPicking && draft_->limit);
	if (draft_->limit)
		setLocalString(child<Label>("labLimit"), i18nt(draft_->limit["limitText"]));
}

void troopSelectBase::showPlace(int at, bool hasMoreHeroes)
{
	Ref<Node> place = child(numbered("place", at)), figure = place->find("nodeFigure");
	int heroID = draft_->hero(at);
	HeroPtr hero = heroOf(heroID);
	int avatar = hero ? hero->getAvatarID() : heroID ? ctrl<heroCtrl>().getHeroAvatarID(heroID) : 0;
	bool isClosed = draft_->isHeroPlaceClosed(at), isChosen = isPicking(Sheet::heroes) && draft_->place == at;
	place->find("imgPublicLock")->setVisible(isClosed);
	place->find("imgPublicAdd")->setVisible(!isClosed && !heroID && hasMoreHeroes);
	place->find("btnCancel")->setVisible(heroID && !draft_->lentHero(at) && isPicking(Sheet::heroes));
	place->find("nodeSelect")->setVisible(isChosen);
	auto label = place->find<Label>("labLevel");
	place->find("bgLevel")->setVisible(heroID != 0);
	if (draft_->lentHero(at))
		setLocalString(label, i18nt(332003, {{"lv", draft_->limit["lentLevel"].toInt(1)}}));
	else if (hero && isPowerSort_)
		setLocalString(label, ZadaDConvertNumberWithIndentation(heroCtrl::getHeroPower(*hero)));
	else if (hero)
		setLocalString(label, i18nt(332003, {{"lv", hero->getLevel()}}));
	if (figure->getTag() == avatar)
		return;
	figure->setTag(avatar);
	figure->removeAllChildren();
	if (avatar)
		figure->addChild(gameUnitViewsUtils::createAvatarBattleView(avatar)->getNode());
}

void troopSelectBase::showThings()
{
	bool isGuards = isPicking(Sheet::guards);
	bool hasGuards = false;
	for (int at = 1; at <= places; at++) {
		GuardTroopPtr troop = troopOf(draft_->troop(at));
		ItemInfo thing{{ResourceTypeEnum::ROYALGUARD, troop ? troop->troopsID : 0, 1}};
		bool canAdd = !choice_.blockEdit && draft_->hasGuardFor(at);
		hasGuards |= troop || canAdd;
		child(numbered("guard", at))
			->as<partySlot>()
			->show({.thing = thing,
					.text = troop ? std::to_string(troop->level) : "",
					.isClosed = !draft_->hero(at),
					.isSelected = isGuards && draft_->place == at,
					.canAdd = canAdd});
	}
	child("nodePartyPrince")->setVisible((!isPicking() || isGuards) && hasGuards);
	child("nodeItems")->setVisible(!choice_.hideItem && (draft_->party()["itemInfos"].size() || draft_->hasMoreItems()));
	showPartyItems(*this, *draft_, false);
}

void troopSelectBase::showNumbers()
{
	auto own = HeroPartyCtrl::getTeamPower(draft_->team());
	std::string power = ZadaDGetThousandsDivideStr(own);
	auto label = child<Label>("labPower");
	setLocalString(label, choice_.powerSug
							  ? i18nt(132209, {{"power", power}, {"advised", ZadaDGetThousandsDivideStr(choice_.powerSug)}})
							  : i18nt("party_power", {{"power", power}}));
	label->setTextColor(own < choice_.powerSug ? unaffordable : powerColor_);
	showPartyAttacks(*this, *draft_);
}

// --- what is done

void troopSelectBase::openPicker(Sheet kind, int at)
{
	if (choice_.blockEdit)
		return ZadaDShowMsgTip(i18nt("party_fixed"));
	draft_->place = at;
	if (!isPicking()) {
		sheet_ = kind;
		picker_ = gUIMgr->showBase(UIType::Box, sheetOf(kind), true, ScreenArgs::of(partyPicker::Args{draft_}));
	}
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", false}});
}

void troopSelectBase::tapHero(int at)
{
	if (draft_->isHeroPlaceClosed(at))
		return ZadaDShowMsgTip(i18nt(140213));
	if (draft_->lentHero(at))
		return ZadaDShowMsgTip(i18nt("party_lent"));
	if (!isPicking() || isPicking(Sheet::heroes))
		openPicker(Sheet::heroes, at);
}

void troopSelectBase::tapGuard(int at)
{
	if (!draft_->hero(at))
		return ZadaDShowMsgTip(i18nt("party_guard_needs_hero"));
	openPicker(Sheet::guards, at);
}

void troopSelectBase::onPickerClosed(bool isChange)
{
	if (!isPicking())
		return;
	picker_ = {};
	isPowerSort_ = false;
	if (isChange)
		save();
	else
		draft_->revert(saved_[draft_->group]);
	showAll();
}

int troopSelectBase::pageCount() const
{
	return choice_.stopScroll || draft_->limit ? 1 : HeroPartyCtrl::getPartySeatNum(draft_->partyType);
}

void troopSelectBase::turnPage(int by)
{
	int count = pageCount();
	if (isPicking() || count < 2)
		return;
	draft_->group = (draft_->group - 1 + by + count) % count + 1;
	showAll();
}

void troopSelectBase::chooseStrongest()
{
	if (!draft_->heroCount() && !draft_->hasRoomFor(strongest()))
		return ZadaDShowMsgTip(i18nt("party_nobody_free"));
	Value before = draft_->party().clone();
	bool isFull = draft_->heroCount() && !draft_->hasRoomFor(strongest()), leaves = false, guardLeaves = false;
	std::vector<std::pair<int, int64_t>> stood; // a hero and a troop at each place
	for (int at = 1; at <= places; at++)
		stood.emplace_back(draft_->hero(at), draft_->troop(at));
	draft_->fill(strongest());
	for (auto [hero, troop] : stood)
		leaves |= hero && !draft_->placeOfHero(hero);
	if (isFull && !leaves) // they are the strongest, and stand as he likes it
		draft_->revert(before);
	if (auto guards = strongestGuards(); !guards.empty())
		draft_->post(guards);
	for (auto [hero, troop] : stood)
		guardLeaves |= troop && !draft_->placeOfTroop(troop);
	bool isSame = true;
	for (int at = 1; at <= places; at++)
		isSame &= stood[size_t(at) - 1] == std::pair(draft_->hero(at), draft_->troop(at));
	if (isFull && !leaves && isSame)
		return ZadaDShowMsgTip(i18nt("party_strongest_already"));
	if (!isFull || !(leaves || guardLeaves))
		return save();
	// Somebody may have put it together with care.
	Value proposal = draft_->party().clone();
	draft_->revert(before);
	showAll();
	showCommonMsgTip(*this, {.msg = i18nt("party_strongest"), .callBack = [this, proposal] {
								 draft_->revert(proposal);
								 showAll();
								 save();
							 }});
}

Ref<Node> troopSelectBase::gameGuide_getTarget(const std::string &item)
{
	if (item != "fill")
		return topBarPanel::gameGuide_getTarget(item);
	return draft_->hasRoomFor(strongest()) ? child("btnStrongest") : Ref<Node>();
}

void troopSelectBase::save()
{
	Value party = draft_->party();
	if (!party || party == saved_[draft_->group])
		return;
	Value usual = HeroPartyCtrl::getUsualItems(),
		  items = party["itemInfos"] ? Value::list() : usual.clone(); // a new party has none
	for (const Value &entry : party["itemInfos"].items())
		if (entry["itemID"].toWhole())
			items.push(entry);
	int count = 0; // that come along
	for (const Value &entry : items.items())
		count += HeroPartyCtrl::getHeroPartyItemNum(entry["itemID"].toWhole());
	if (!count && !usual.empty()) // he wants none, though the list may still hold what is used up
		items = Value::list({Value::table({{"posID", 1}, {"itemID", 0}})});
	party.set("itemInfos", items);
	saved_.set(draft_->group, party.clone());
	Value kept = party.clone();
	if (items == usual) // no choice of his own: what he finds later comes along, too
		kept.remove("itemInfos");
	if (draft_->limit)
		ctrl<HeroPartyCtrl>().setLimitParty(choice_.arrayLimitID, kept);
	else if (party["heroInfos"].size() || draft_->partyType == PartyType::CUSTOMIZE || draft_->partyType == PartyType::TITAN)
		ctrl<HeroPartyCtrl>().reqHeroPartyReset(draft_->partyType, draft_->group, kept);
}

std::vector<ItemInfo> troopSelectBase::cost() const
{
	return ctrl<BattleBaseCtrl>().hasBegun(choice_.battle) ? std::vector<ItemInfo>() : choice_.cost;
}

// Who can't is shown the ways to more.
bool troopSelectBase::canPay() const
{
	for (const ItemInfo &one : cost())
		if (getResourceOrItemNum(one.id) < one.count) {
			auto &shortage = ctrl<InsufficientTipsCtrl>();
			shortage.showInsufficientTips({.nTipsID = shortage.getTipsID(one.id), .minCost = one.count});
			return false;
		}
	return true;
}

void troopSelectBase::fight()
{
	if (!draft_->heroCount())
		return ZadaDShowMsgTip(i18nt(335014));
	if (HeroPartyCtrl::getPower(draft_->party()) < choice_.powerLimit)
		return ZadaDShowMsgTip(i18nt("party_too_weak", {{"power", ZadaDGetThousandsDivideStr(choice_.powerLimit)}}));
	if (!canPay())
		return;
	child<Button>("btnChallenge")->setTouchEnabled(false);
	if (draft_->partyType == PartyType::CUSTOMIZE)
		ctrl<HeroPartyCtrl>().setUseBattlePartyGroupID(draft_->group, choice_.battleType);
	makewar(draft_->party());
}

void troopSelectBase::unlock()
{
	child<Button>("btnChallenge")->setTouchEnabled(true);
}

} // namespace game
