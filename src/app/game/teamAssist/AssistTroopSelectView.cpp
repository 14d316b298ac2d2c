/*
 * Lets a player put together a team from the heroes of someone who asked for help, and sends it to
 * him. onInit reads the request from the card, then asks for that player's heroes and for the
 * number of teams that may still be suggested; both answers come back as messages. Choices are
 * made in AssistDraft, which the three sheets for heroes, guards and items change. save keeps a
 * copy of the draft, and loadParties starts again from that copy. fight checks the team and warns
 * of gaps before sendTeam sends it.
 */
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/TeamAssistRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GuardDef.h"
#include "app/constdef/heroPartyDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/PlayerHeroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/teamAssist/assistWidgets.h"
#include "app/game/troopSelect/partyPickers.h"
#include "app/game/troopSelect/troopSelectBase.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/EditBox.h"

#include <algorithm>

namespace game {

namespace {

// A team of another player's heroes: with guards at their best, and as many items as a party can carry.
class AssistDraft : public PartyDraft {
public:
	// Heroes go in as whole records with their place added, not as bare ids, and guards with their
	// kind and highest level. itemInfos stays an empty list here. The pushes count on a copied
	// Value sharing its list with whole.
	Value team() const override
	{
		Value whole = Value::table({{"heroInfos", Value::list()}, {"troopInfos", Value::list()}, {"itemInfos", Value::list()}});
		for (int at = 1; at <= HeroPartyCtrl::places; at++) {
			if (HeroPtr one = ctrl<PlayerHeroCtrl>().getHeroInfo(hero(at))) {
				Value record = toRecord(*one);
				record.set("posID", at);
				Value(whole["heroInfos"]).push(record);
			}
			if (int64_t kind = troop(at))
				Value(whole["troopInfos"])
					.push(Value::table({{"posID", at}, {"troopsID", kind}, {"level", GuardRead::getGuardMaxLevel(int(kind))}}));
		}
		return whole;
	}
	// These guards are nobody's troop, so their row tells their element.
	int elementOfTroop(int64_t kind) const override { return GuardRead::getGuardBaseCfg(int(kind))["camp"].toInt(); }
	// The limit is what a party can carry, not what lies in somebody's bag.
	int countOf(int64_t itemID) const override { return itemRead::getItemCarryLimit(itemID); }
	void choose(const Hero &hero) override { setHero(place, hero.getHeroID()); } // the place stays the same
	bool hasGuardFor(int at) const override { return hero(at); }
	using PartyDraft::judge;
	// The using line above keeps the other overloads of judge in reach, which this override would
	// otherwise hide. Guards of the type Exp get their verdict here, with a text of their own; the
	// rest go by the usual rules.
	Verdict judge(const GuardTroop &troop) const override
	{
		bool isForOthers = GuardRead::getGuardBaseCfg(troop.troopsID)["attributeType"] == GuardDef::GuardAttributeType::Exp;
		return isForOthers ? Verdict{true, i18nt("teamassist_exp")} : PartyDraft::judge(troop);
	}
};

// His heroes. Those whom he hasn't asked for stand last, and say so.
class AssistHeroChangeView : public HeroChangeView {
public:
	using HeroChangeView::HeroChangeView;

private:
	std::vector<HeroPtr> candidates() const override { return ctrl<PlayerHeroCtrl>().getHeroArray(); }
	void onMessageListener() override
	{
		HeroChangeView::onMessageListener();
		listen("MESSAGE_TEAMASSIST_PLAYER_HERO", [this] {
			// The remembered order belongs to the heroes known before, so it has to go before the
			// list is shown again.
			forgetOrder();
			showList();
		});
	}
};

// All kinds of troops of the hero's element.
class AssistPrinceChangeView : public heroPartyPrinceChangeView {
public:
	using heroPartyPrinceChangeView::heroPartyPrinceChangeView;

private:
	std::vector<GuardTroopPtr> candidates() const override
	{
		// The hero at the draft's current place decides the element. With nobody there the list is
		// empty.
		HeroPtr hero = ctrl<PlayerHeroCtrl>().getHeroInfo(draft->hero(draft->place));
		return hero ? AssistPartyCtrl::getGuardCampList(hero->getElement()) : std::vector<GuardTroopPtr>();
	}
	void showList() override
	{
		heroPartyPrinceChangeView::showList();
		// The base class decides first whether nodeNone is seen. Its own text is emptied, because
		// the message is spoken by a figure instead.
		child<Label>("nodeNone")->setString("");
		if (child("nodeNone")->isVisible())
			speakInEmptyList(*child("nodeNone"), i18nt(140227));
		if (std::exchange(shownPlace_, draft->place) != draft->place) // the next hero's best ones stand first
			child<ScrollView>("srollView")->as<commonAutoScrollList>()->jumpIndexToTop();
	}
	void choose(int64_t kind) override // one who stands elsewhere changes places; then it's the next hero's turn
	{
		// The place is remembered, because the loop moves draft->place on before the troop is set.
		int at = draft->place;
		// Tapping the guard who already stands here neither changes the team nor moves on to the
		// next hero.
		if (draft->troop(at) == kind)
			return;
		// Goes round the places after this one until it meets a hero, and stops as soon as
		// draft->place has changed. With five places and at = 4 it tries 5, 1, 2 and 3: step 2
		// gives (3 + 2) % 5 + 1 = 1. If no other hero stands in the party, the place stays.
		for (int step = 1; step < HeroPartyCtrl::places && draft->place == at; step++)
			if (int next = (at - 1 + step) % HeroPartyCtrl::places + 1; draft->hero(next))
				draft->place = next;
		draft->setTroop(at, kind);
	}
	int shownPlace_ = 0; // of the party, whose troops the list has
};

// All battle items, whoever has them, but for a few that aren't suggested.
class AssistItemEditView : public ItemEditView {
public:
	using ItemEditView::ItemEditView;

private:
	std::vector<int64_t> candidates() const override
	{
		// The order is made once, at the first call that finds items, and then kept, so the list
		// doesn't jump under the finger. The method is const, hence the mutable order_.
		if (!order_.empty()) // a choice moves nothing
			return order_;
		std::vector<int64_t> items = itemRead::getAllBattleItems();
		std::erase_if(items, [](int64_t itemID) { return itemID == 222010007 || itemID == 222010008 || itemID == 222010013; });
		// Chosen items come first, then the rest, both by rising id: false sorts before true, so
		// with 7 chosen out of 3, 7 and 9 the order is 7, 3, 9.
		std::stable_sort(items.begin(), items.end(), [this](int64_t a, int64_t b) {
			return std::pair(!draft->placeOfItem(a), a) < std::pair(!draft->placeOfItem(b), b);
		});
		return order_ = items;
	}
	void onNavigateBack() override { keep(false); }          // heroes and guards ask first
	int64_t shownCount(int64_t) const override { return 0; } // the helper's own bag has nothing to do with it
	mutable std::vector<int64_t> order_;
};

// These first names are the ones that sheetOf below answers with; whoever renames a sheet has to
// change both.
const Screen<AssistHeroChangeView> heroSheet{"AssistHeroChangeView", "HeroChangeView"};
const Screen<AssistPrinceChangeView> guardSheet{"AssistPrinceChangeView", "heroPartyPrinceChangeView"};
const Screen<AssistItemEditView> itemSheet{"AssistItemEditView", "ItemEditView"};

} // namespace

// Puts together a team for who has asked for one in the chat, out of his own heroes, and sends it to him.
class AssistTroopSelectView : public troopSelectBase {
public:
	struct Args {
		Value content; // the card
		bool isOpenByIM = false, isCheat = false;
		static Args from(const Value &data) { return {data["content"], data["isOpenByIM"].toBool(), data["isCheat"].toBool()}; }
	};
	explicit AssistTroopSelectView(Node &layout) : troopSelectBase(layout)
	{
		draft_ = std::make_shared<AssistDraft>();
		// Nothing has been kept yet, so the first loadParties begins with an empty party.
		saved_ = Value::table();
		setHaveTextField(true);
		assist::limitMessage(*edit_, child<Label>("labMessageLimit"));
	}
	void onInit(const Args &args)
	{
		isCheat_ = args.isCheat;
		if (args.isOpenByIM) {
			setBlackBlurBG(false);
			gGameSDK->chat.putAway();
		}
		// A card that can't be read ends here with a tip, before request_ is set or anything is
		// asked of the server.
		auto request = assist::readRequest(args.content);
		if (!request) {
			ZadaDShowMsgTip(i18nt(930060));
			return closePanel();
		}
		request_ = *request;
		setViewData();
		Value kind = TeamAssistRead::getTypeCfg(request_.teamType);
		child<Sprite>("bgType")->setSpriteFrame(kind["recordTitleBg"].toText(), false);
		setLocalString(child<Label>("labType"), i18nt(kind["name"]));
		init({.title = i18nt("teamassist_title"), .selectGroupID = 1, .stopScroll = true, .hideItem = hasNoItems()});
		child("labNoItems")->setVisible(hasNoItems());
		// The answers arrive in onMessageListener. Until the second one does, editNum_ holds
		// nothing.
		ctrl<PlayerHeroCtrl>().requestGetPlayerHero(request_.playerID);
		ctrl<AssistPartyCtrl>().requestGetCanEditNum(request_.assistID);
	}

private:
	bool hasNoItems() const { return request_.teamType == TeamAssistRead::withoutItems; }
	void setViewData() const
	{
		ctrl<AssistPartyCtrl>().setViewData(
			{.playerID = request_.playerID, .maxStar = request_.star, .showFactions = request_.faction});
	}

	// --- whose heroes they are
	const char *sheetOf(Sheet kind) const override
	{
		return kind == Sheet::heroes   ? "AssistHeroChangeView"
			   : kind == Sheet::guards ? "AssistPrinceChangeView"
									   : "AssistItemEditView";
	}
	HeroPtr heroOf(int heroID) const override { return ctrl<PlayerHeroCtrl>().getHeroInfo(heroID); }
	// The draft holds kinds, not troops of an owner, so a troop is made up for each call, with the
	// kind as its uniqueID. Kind 0 is an empty place.
	GuardTroopPtr troopOf(int64_t kind) const override
	{
		if (!kind)
			return nullptr;
		return std::make_shared<const GuardTroop>(
			GuardTroop{.uniqueID = kind, .troopsID = int(kind), .level = GuardRead::getGuardMaxLevel(int(kind))});
	}
	std::vector<GuardTroopPtr> strongestGuards() const override { return {}; } // all are at their best
	// Sorted by falling power; heroes of equal power keep the order of the array. Those who
	// weren't asked for are still among them, as the barring is told separately in filterHeroList.
	std::vector<HeroPtr> strongest() const override
	{
		std::vector<HeroPtr> all = ctrl<PlayerHeroCtrl>().getHeroArray();
		std::stable_sort(all.begin(), all.end(),
						 [](auto &a, auto &b) { return heroCtrl::getHeroPower(*a) > heroCtrl::getHeroPower(*b); });
		return all;
	}

	void loadParties() override // the last kept one: nothing of it is on the server
	{
		// A clone, so that changes in the draft don't reach the kept party before save.
		draft_->parties = saved_.clone();
		draft_->group = 1;
		draft_->ruleType = 6;
		barHeroes();
	}
	void barHeroes() // those whom he hasn't asked for
	{
		// Built anew from an empty table each time, since the heroes may have arrived or changed
		// since. For a request with star 4 and factions 1 and 3, a hero of rarity 5 and element 1
		// is barred, one of rarity 3 and element 2 as well, but one of rarity 4 and element 3 is
		// not.
		draft_->filterHeroList = Value::table();
		for (const HeroPtr &hero : ctrl<PlayerHeroCtrl>().getHeroArray()) {
			bool isAsked =
				std::find(request_.faction.begin(), request_.faction.end(), hero->getElement()) != request_.faction.end();
			if (hero->getRarity() > request_.star || !isAsked)
				draft_->filterHeroList.set(hero->getHeroID(), 1);
		}
	}
	void save() override
	{
		// Cloned here too, or later picking would change what was kept.
		saved_ = draft_->parties.clone();
		showAll();
	}
	void showAll() override
	{
		// The base class goes first, because the lines below overrule what it shows.
		troopSelectBase::showAll();
		child("labPartyName")->setVisible(false);
		child("nodeMessage")->setVisible(!isPicking());
		// An unanswered number counts as one here, so the button needn't be dark while waiting.
		// fight counts it as none and sends nothing before the answer.
		child<Button>("btnChallenge")->setBright(draft_->heroCount() && editNum_.value_or(1) > 0);
	}

	// --- what is heard
	void onShow(bool first) override // the field comes out of the dark between two lights
	{
		troopSelectBase::onShow(first);
		if (!first)
			return;
		constexpr double fading = 0.5, lights = 0.3;
		// The cover goes after 0.3, while the parts take 0.5 to fade in, so it is gone before they
		// are fully seen.
		child("btnCover")->setVisible(true);
		for (const char *part : {"nodePartyPrince", "nodeItems", "place1", "place2", "place3", "place4", "place5"}) {
			// Without this the children of a part wouldn't fade along with it.
			child(part)->setCascadeOpacityEnabledEx(true);
			child(part)->setOpacity(0);
			child(part)->run(fadeIn(fading));
		}
		node.after(lights, [this] {
			for (auto [effect, side] :
				 {std::pair("effect_ui_troop_light_l", "nodeLightL"), {"effect_ui_troop_light_r", "nodeLightR"}})
				ZadaDPlayCreatorAnim(*this, {.layout = effect, .addToObj = child(side), .speed = 2, .isAutoRemove = true});
			child("btnCover")->setVisible(false);
		});
	}
	void onMessageListener() override
	{
		troopSelectBase::onMessageListener();
		listen("MESSAGE_TEAMASSIST_EDITNUM", [this](const Value &message) {
			editNum_ = message["editNum"].toInt();
			showAll();
		});
		// A suggestion has been added, so the number is asked for again; the listener above takes
		// the answer.
		listen("MESSAGE_TEAMASSIST_INFO_ADD", [this] { ctrl<AssistPartyCtrl>().requestGetCanEditNum(request_.assistID); });
		// While he is picking, a reload would fall back on the kept party. Then just the bars are
		// renewed and the draft stays.
		listen("MESSAGE_TEAMASSIST_PLAYER_HERO", [this] {
			if (!isPicking())
				return reload();
			barHeroes();
			showAll();
		});
	}
	void onRestore() override // the sheets have closed: what wasn't kept is gone
	{
		// A screen like this one resets the controller's view data in onDestroy, so this request's
		// data is put back before anything else is shown or asked for.
		setViewData();
		troopSelectBase::onRestore();
		ctrl<PlayerHeroCtrl>().requestGetPlayerHero(request_.playerID);
		ctrl<AssistPartyCtrl>().requestGetCanEditNum(request_.assistID);
	}
	// The controller outlives this screen, so it mustn't keep this request's player, stars and
	// factions.
	void onDestroy(bool, bool) override { ctrl<AssistPartyCtrl>().setViewData(); }

	// --- sending
	void fight() override
	{
		// The checks go from the message to the number to the team, and the first that fails ends
		// it. A team without heroes ends without a tip.
		if (std::string word = shieldedWordsRead::findShieldedWord(edit_->getString()); !word.empty())
			return ZadaDShowMsgTip(i18nt(930068, {{"word", word}}));
		if (editNum_.value_or(0) <= 0)
			return ZadaDShowMsgTip(i18nt(930046));
		if (!draft_->heroCount())
			return;
		const Value party = draft_->party();
		auto lacks = [&](const char *list, int count) { return int(party[list].size()) < count; };
		// Gaps don't forbid sending, they are just asked about, and only the first one found is
		// named: a full row of heroes with too few troops and no items gives 930034.
		int warning = lacks("heroInfos", HeroPartyCtrl::places)                        ? 930033
					  : lacks("troopInfos", HeroPartyCtrl::places)                     ? 930034
					  : !hasNoItems() && lacks("itemInfos", HeroPartyCtrl::itemPlaces) ? 930035
																					   : 0;
		if (warning)
			showCommonMsgTip(*this, {.msg = i18nt(warning), .callBack = [this] { sendTeam(); }});
		else
			sendTeam();
	}
	void sendTeam()
	{
		// The clone keeps level and infoType out of the draft, as set on an entry changes the
		// party it belongs to.
		Value party = draft_->party().clone();
		for (Value place : party["heroInfos"].items()) {
			HeroPtr hero = heroOf(place["heroID"].toInt());
			// The level travels with the team, because the receiver's heroAt takes it from the
			// entry. A hero who isn't known any more goes as level 1.
			place.set("level", hero ? hero->getLevel() : 1);
			place.set("infoType", int(heroPartyDef::UnitInfoType::OtherPlayer));
		}
		// heroTeam is a list with this one party in it; teamOfCard takes the first.
		ctrl<AssistPartyCtrl>().requestAddTeamAssistInfo(
			Value::table({{"teamType", request_.teamType},
						  {"assistID", request_.assistID},
						  {"heroTeam", Value::list({party})},
						  {"desc", edit_->getString()},
						  {"player_name", ctrl<PlayerBaseCtr>().getPlayerName()},
						  {"target_name", request_.player_name},
						  {"playerID", request_.playerID},
						  {"uid", ctrl<PlayerBaseCtr>().getPlayerID()},
						  {"targetId", isCheat_ ? "zh-CN" : request_.targetId},
						  {"conversationType", isCheat_ ? 1 : request_.conversationType}}));
	}

	Ref<EditBox> edit_ = child<EditBox>("editboxMessage");
	assist::Request request_;
	std::optional<int> editNum_; // how many teams he may still suggest; nothing: not answered yet
	bool isCheat_ = false;
};

const Screen<AssistTroopSelectView> assistTroopSelectViewScreen{"AssistTroopSelectView"};

} // namespace game
