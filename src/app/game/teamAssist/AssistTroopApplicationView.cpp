/*
 * Puts a suggested team into one of the player's own parties. onInit() keeps the suggestion and a
 * version fitted to what the player has; each row of the list leads to ask(), which may refuse or
 * put a question, and then to apply(), which sends the party. Once that has gone through, a team
 * that came from a request is reported as used. The reset message fills the list again.
 */
#include "app/game/teamAssist/AssistTroopApplicationView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/teamAssist/assistWidgets.h"

#include <numeric>

namespace game {

const Screen<AssistTroopApplicationView> assistTroopApplicationViewScreen{"AssistTroopApplicationView"};

// The kind of party that is listed, replaced and sent throughout this view.
constexpr int own = HeroPartyCtrl::PartyType::CUSTOMIZE;

namespace {

// One of the player's parties.
class assistPartyItem : public View {
public:
	using Record = int; // its number
	using View::View;
	void init(int number, int)
	{
		Value party = ctrl<HeroPartyCtrl>().getParty(own, number);
		// A party without heroes counts as free; this decides between the fill and the replace
		// button.
		bool isFree = party["heroInfos"].empty();
		setLocalString(child<Label>("labName"), ctrl<HeroPartyCtrl>().getPartyName(own, number));
		for (int place = 1; place <= HeroPartyCtrl::places; place++) {
			auto head = child("hero" + std::to_string(place))->as<heroHeadBox>();
			head->enabledDetail(false);
			HeroPtr hero = assist::heroAt(party, place);
			// The head shows the player's own record of the hero, and an empty place gets nullptr,
			// which also clears what a reused row showed before.
			head->init(hero ? ctrl<heroCtrl>().getHeroInfoByID(hero->getHeroID()) : nullptr);
		}
		child("btnFill")->setVisible(isFree);
		child("btnReplace")->setVisible(!isFree);
	}
};

} // namespace

AssistTroopApplicationView::Args AssistTroopApplicationView::Args::from(const Value &data)
{
	return {assist::readTeam(data["party"]), data["assistID"].toText(), data["helpUID"].toWhole()};
}

void AssistTroopApplicationView::onInit(const Args &args)
{
	args_ = args;
	fitted_ = assist::fitted(args.party);
	assist::showHeads(*this, args.party);
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		HeroPtr hero = assist::heroAt(args.party, place);
		// Marks the places whose hero the player lacks. An empty place has no hero and gets no
		// mark.
		child("lost" + std::to_string(place))->setVisible(hero && !ctrl<heroCtrl>().isHeroHas(hero->getHeroID()));
	}
	showParties();
}

void AssistTroopApplicationView::onMessageListener()
{
	listen("MESSAGE_HERO_PARTY_RESET", [this] { showParties(); });
}

void AssistTroopApplicationView::showParties()
{
	std::vector<int> numbers(size_t(HeroPartyCtrl::getPartySeatNum(own)));
	// Parties count from 1: three seats give 1, 2, 3.
	std::iota(numbers.begin(), numbers.end(), 1);
	auto scroll = child<ScrollView>("scrollView");
	FillCell<assistPartyItem> fill = [this, scroll](assistPartyItem &row, int number, int) {
		for (auto [name, isFree] : {std::pair("btnFill", true), {"btnReplace", false}}) {
			auto button = row.child<Button>(name);
			// The buttons lie on a scrolling list, so they let touches through and are told which
			// list to check for a drag.
			button->setSwallowTouches(false);
			button->setCheckScroll(scroll);
			button->setClickCallback([this, number, isFree = isFree] { ask(number, isFree); });
		}
	};
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<assistPartyItem>(child("nodeItem"), numbers, fill));
}

void AssistTroopApplicationView::ask(int number, bool isFree)
{
	if (assist::withOwnHeroes(fitted_)["heroInfos"].empty()) // else the party would be left without anybody
		return ZadaDShowMsgTip(i18nt(335014));
	int done = isFree ? 930065 : 930064;
	// Missing heroes are asked about first, even for a free party. With all heroes there, only a
	// party in use brings up a question, with its name; a free one leaves the question empty and
	// is filled at once.
	Value question = !assist::hasAllHeroes(args_.party) ? i18nt(930075)
					 : isFree
						 ? Value()
						 : i18nt_rich_html(930062, Value::table({{"teamName", ctrl<HeroPartyCtrl>().getPartyName(own, number)}}));
	if (question)
		showCommonMsgTip(*this, {.msg = question, .callBack = [this, number, done] { apply(number, done); }});
	else
		apply(number, done);
}

void AssistTroopApplicationView::apply(int number, int done)
{
	// The heroes are picked again here, since what the player owns may have changed while the
	// question was open.
	Value party = assist::withOwnHeroes(fitted_);
	party.set("index", number);
	const Value before = ctrl<HeroPartyCtrl>().getParty(own, number);
	// The name and items of the old party stay where the new team brings none; otherwise the reset
	// would send the party without them.
	for (const char *kept : {"partyName", "itemInfos"})
		if (!party[kept] && before[kept])
			party.set(kept, before[kept]);
	// The arguments are copied, so the answer doesn't depend on this view still being open. An
	// empty assistID has no request to report to.
	ctrl<HeroPartyCtrl>().reqHeroPartyReset(own, number, party, [done, args = args_] {
		ZadaDShowMsgTip(i18nt(done));
		if (!args.assistID.empty())
			ctrl<AssistPartyCtrl>().requestUsed(args.assistID, args.helpUID);
	});
}

} // namespace game
