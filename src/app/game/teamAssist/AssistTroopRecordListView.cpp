/*
 * Lists the teams suggested for one request and opens the box that takes one over. ask() has
 * AssistPartyCtrl fetch them, and showList() draws what the controller holds once a message says
 * that it is there. Opening, returning and a changed request list ask anew; a party that was reset
 * only redraws.
 */
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/TeamAssistRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"
#include "app/game/teamAssist/AssistTroopApplicationView.h"
#include "app/game/teamAssist/assistWidgets.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

// A team that somebody has suggested.
class assistTeamItem : public View {
public:
	using Record = AssistPartyCtrl::Suggestion;
	using View::View;
	void init(const Record &suggestion, int)
	{
		assist::showHeads(*this, assist::readTeam(suggestion.party));
		// A suggestion without a time gets an empty text, which also wipes the one a reused row
		// had.
		child<Label>("labTime")->setString(suggestion.ts > 0 ? ZadaDConvertFormatTime(suggestion.ts) : "");
	}
};

} // namespace

// What others suggest for one request.
class AssistTroopRecordListView : public touchPanel {
public:
	struct Args {
		std::string assistID;
		int teamType = 1;
		// Without a type in the data the request counts as type 1, which matters only for the name
		// shown in the rows.
		static Args from(const Value &data) { return {data["assistID"].toText(), data["teamType"].toInt(1)}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args)
	{
		args_ = args;
		// Hidden until there is an answer, or the view would say that nobody has suggested
		// anything while it still waits.
		child("nodeNone")->setVisible(false);
		ask();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_TEAMASSIST_TEAMINFO", [this] { showList(); });
		listen("MESSAGE_HERO_PARTY_RESET", [this] { showList(); });
		listen("MESSAGE_TEAMASSIST_LIST_UPDATE_SYNC", [this] { ask(); });
	}
	void onRestore() override { ask(); }
	void ask() { ctrl<AssistPartyCtrl>().requestGetAssistIDTeamInfo(args_.assistID); }
	void showList()
	{
		// No list and an empty list differ: without one the view stays as it is, while an empty
		// one brings up "nodeNone".
		auto teams = ctrl<AssistPartyCtrl>().getheroTeamListByAssistID(args_.assistID);
		if (!teams)
			return;
		child("nodeNone")->setVisible(teams->empty());
		auto scroll = child<ScrollView>("scrollView");
		FillCell<assistTeamItem> fill = [this, scroll](assistTeamItem &row, const AssistPartyCtrl::Suggestion &team, int) {
			// The type comes from the request, as the view was opened with it, and the name from
			// the suggestion.
			setLocalString(
				row.child<Label>("labName"),
				i18nt(930047, {{"name", team.userName}, {"type", i18nt(TeamAssistRead::getTypeCfg(args_.teamType)["name"])}}));
			auto button = row.child<Button>("btnApply");
			button->setSwallowTouches(false);
			button->setCheckScroll(scroll);
			// The team is copied into the callback, since the list read here is gone when
			// showList() ends and the tap comes later.
			button->setClickCallback([this, team] {
				// The assistID goes along so that the box can report the request as used after the
				// team is taken over.
				gUIMgr->showBox<AssistTroopApplicationView>(
					{.party = assist::readTeam(team.party), .assistID = args_.assistID, .helpUID = team.helpUID});
			});
		};
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<assistTeamItem>(child("nodeItem"), *teams, fill),
															 {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
	}
	Args args_;
};

const Screen<AssistTroopRecordListView> assistTroopRecordListViewScreen{"AssistTroopRecordListView"};

} // namespace game
