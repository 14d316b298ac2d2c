#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/commonView/stages/stageBox.h"
#include "app/game/competition/CompetitionBeforeBattleView.h"
#include "app/game/competition/CompetitionMatchInfoView.h"
#include "app/game/competition/CompetitionSettlementView.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

// Strongholds of the campaign: another lord holds them, and his stored team has to be beaten.
namespace game {

namespace {

void fightFor(int sectionID, competitionCtrl::Told told)
{
	ctrl<competitionCtrl>().startFight(std::move(told), BattleTypeEnum::OUTPOST, "outpostFight",
									   Value::table({{"sectionID", sectionID}}));
}

class SectionStrongholdInfoView : public SectionPostView {
public:
	explicit SectionStrongholdInfoView(Node &layout) : SectionPostView(layout) { child<Label>("labName")->as<LabelOmission>(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_CHAPTER_PVP_GET_SHOW_INFO", [this](const Value &message) {
			if (message["sectionID"] == sectionID_)
				showOpponent(ctrl<competitionCtrl>().getCurrOpponent().info);
		});
		listen("MESSAGE_COMPETITION_MATCH_FAIL", [this] {
			if (isAsking_ && ++failures_ < mostTimes)
				node.after(1, [this] { showHolder(); });
		});
	}
	void onRestore() override
	{
		failures_ = 0;
		if (child("nodeEnemy")->isVisible()) // it isn't the player's own
			showHolder();
	}
	void showHolder() override
	{
		showOpponent({});
		ctrl<competitionCtrl>().outpostMatchOpponent(sectionID_);
	}
	void showOpponent(const Value &lord) // nothing: the server hasn't told yet
	{
		isAsking_ = !lord;
		child<Button>("btnChallenge")->setEnabled(bool(lord));
		child("nodeHolder")->setVisible(bool(lord));
		if (!lord)
			return;
		UIUtil::updateHeadNode(*child("nodeHolderHead"), lord);
		child<Label>("labName")->setString(lord["nickname"].toText());
		setLocalString(child<Label>("labLv"), i18nt(332003, {{"lv", lord["playerLev"].toInt()}}));
		child<Label>("labNum")->setString(groupThousands(lord["trophyNum"].toText()));
	}
	void challenge() override
	{
		if (isAsking_)
			return;
		gUIMgr->show<CompetitionMatchInfoView>({.opponent = ctrl<competitionCtrl>().getCurrOpponent(),
												.matchType = CompetitionConfig::competitionOutPost,
												.fight = [sectionID = sectionID_](auto told) { fightFor(sectionID, told); },
												.sectionID = sectionID_});
	}

	static constexpr int mostTimes = 4;
	bool isAsking_ = false; // who holds it
	int failures_ = 0;
};
const Screen<SectionStrongholdInfoView> stronghold{"SectionStrongholdInfoView"};

// As the ladder's; after a defeat the stronghold can be attacked again at once, with the same team.
class OutPostSettlementView : public CompetitionSettlementView {
public:
	explicit OutPostSettlementView(Node &layout) : CompetitionSettlementView(layout) {}

private:
	int sectionID() const { return data_.settlementData["sectionID"].toInt(); }
	void showRetry() override
	{
		child("nodeRetry")->setVisible(!data_.isWin);
		child("lblRemainCount")->setVisible(false);
		child("labWin")->setVisible(data_.isWin);
		gBattleMgr->setBattleEndJumpData(JumpDef::JumpID::BATTLE,
										 Value::table({{"ani", false}, {"chapterID", mainSectionRead::getChapter(sectionID())}}));
	}
	void onMessageListener() override
	{
		listen("MESSAGE_CHAPTER_PVP_GET_SHOW_INFO", [this](const Value &message) {
			if (isRetrying_ && message["sectionID"] == sectionID())
				fightAgain();
		});
		listen("MESSAGE_COMPETITION_MATCH_FAIL", [this] { isRetrying_ = false; });
	}
	void retry() override // whoever holds it now
	{
		if (!std::exchange(isRetrying_, true))
			ctrl<competitionCtrl>().outpostMatchOpponent(sectionID());
	}
	void fightAgain()
	{
		isRetrying_ = canPayFight();
		if (!isRetrying_)
			return;
		auto told = [view = ViewRef<OutPostSettlementView>(this)](bool hasBegun) -> Tab {
			if (view)
				hasBegun ? view->closePanel() : void(view->isRetrying_ = false);
			return hasBegun ? flow(&OutPostSettlementView::tabToNextFight) : Tab();
		};
		fightFor(sectionID(), told);
	}
	// The lost battle ends first, and leads back to the map. Both lords face each other there.
	static Flow<> tabToNextFight(Context &c)
	{
		while (gBattleMgr->isBattleRunning())
			co_await g_t::delay(0);
		co_await c.call("faceOff", CompetitionBeforeBattleView::tabAgainst(ctrl<competitionCtrl>().getCurrOpponent().info));
	}

	bool isRetrying_ = false;
};
const Screen<OutPostSettlementView> result{"OutPostSettlementView"};

const BattleSettlement outpostSettlement{
	BattleTypeEnum::OUTPOST,
	[](const Value &outcome) {
		return flow([outcome](vandoContext &c) -> Flow<> {
			Value answer = outcome["answer"];
			gBattleMgr->setBattleEndJumpData(JumpDef::JumpID::BATTLE);
			if (!answer)
				co_return;
			if (auto view = gUIMgr->showBox<OutPostSettlementView>({.isWin = answer["isWin"].toBool(), .settlementData = answer}))
				co_await c.call("view", view->closed());
		});
	},
	reportFight("outpostFightEnd")};

} // namespace

} // namespace game
