/*
 * Shows the tower's gold and food as they grow, lets the player collect them, and lists the fight
 * reports with a way to revenge. The view keeps no data of its own: it draws what competitionCtrl
 * holds, asks the server for news, and draws again when the answering message arrives. A timer of
 * one second moves the stored amounts and the countdown between answers. Clicks in a report cell
 * go to competitionCtrl or open a box; revenge and robot profiles come back as messages to this
 * view.
 */
#include "app/game/competition/SentryTowerMainView.h"

#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/gameDefines.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/competition/CompetitionMatchInfoView.h"
#include "app/game/competition/warReport.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<SentryTowerMainView> sentryTowerMainViewScreen{"SentryTowerMainView"};

namespace {

// The order matters: refreshResource walks it along with the tower data, and onCollectTower picks
// 0 for gold and 1 for food.
constexpr const char *resourceRows[] = {"rowGold", "rowFood"};

// "+12" in the colour of a gain, else as it is in that of a loss.
void showGain(Label &label, int64_t count)
{
	// Just the plus has to be added, since a negative number brings its own sign; zero gets none
	// and takes the colour of a loss.
	label.setString((count > 0 ? "+" : "") + groupThousands(count));
	label.setFontModelName(count > 0 ? "41_ZENGYI" : "44_JINGSHI");
}

// One fight: against whom, how it went, what it has cost, and the way back at him.
class WarReportItem : public View {
public:
	using Record = Value;
	explicit WarReportItem(Node &on) : View(on)
	{
		child<Label>("labPlayerName")->as<LabelOmission>();
		child<Button>("btnAttackBack")->setClickCallback([this] {
			ctrl<competitionCtrl>().competitionRevenge(report_["id"].toWhole());
		});
		child<Button>("btnReport")->setClickCallback([this] { showReport(); });
		child<Button>("btnPlayerHead")->setClickCallback([this] { showPlayer(); });
	}
	void init(const Value &report, int)
	{
		// Kept because the button callbacks set in the constructor read the report at the time of
		// the click, long after init.
		report_ = report;
		const Value &opponent = report["opponentInfo"];
		bool isWin = report["isWin"].toBool(), isAttack = report["isAttack"].toBool(), isRevenge = report["isRevenge"].toBool();
		UIUtil::updateHeadNode(*child("nodePlayerHead"), opponent);
		child<Label>("labPlayerName")->setString(opponent["nickname"].toText());
		child<Sprite>("iconResult")->setSpriteFrame(isWin ? "icon_fight_won" : "icon_fight_lost", false);
		// Two flags choose among four texts: attack or defence, and each of them as a plain fight
		// or as a revenge.
		setLocalString(child<Label>("labDesc"), i18nt(isAttack ? (isRevenge ? 490066 : 490064) : (isRevenge ? 490065 : 490063)));
		child<Label>("labDesc")->setTextColor(isWin ? Color{0, 102, 38} : Color{143, 26, 26});
		setLocalString(child<Label>("labTime"),
					   TimeTools::GetRemainTimeAgoStr(double(ctrl<TimeCtrl>().getServerTime() - report["warTime"].toWhole())));
		showGain(*child<Label>("numCup"), report["trophyUpNum"].toWhole());
		for (auto [item, type] : {std::pair("itemCoin", ResourceTypeEnum::GOLD), {"itemBread", ResourceTypeEnum::FOOD}}) {
			Value robbed;
			// Takes the first entry of this type and ignores later ones. Without an entry robbed
			// stays empty and the item is hidden.
			for (const Value &one : report["robRes"].items())
				if (!robbed && one["type"] == int(type))
					robbed = one;
			child(item)->setVisible(bool(robbed));
			showGain(*childOf<Label>(*child(item), "num"), robbed["count"].toWhole());
		}
		// This changes just the look. The button still takes clicks, so that showReport can tell
		// the player that there are no details.
		child<Button>("btnReport")->setBright(!report["detail"].empty());
		// Revenge is offered for a lost defence, but not if that attack was itself a revenge.
		showAttackBack(!isWin && !isAttack && !isRevenge);
	}

private:
	void showAttackBack(bool isLostDefence)
	{
		auto button = child<Button>("btnAttackBack");
		bool isAvenged = report_["vengeWin"].toBool();
		// An avenged defeat keeps its button, disabled and with another title, even when vengeNum
		// is 0; one not avenged shows it while vengeNum is above 0.
		button->setVisible(isLostDefence && (isAvenged || report_["vengeNum"].toInt() > 0));
		button->setEnabled(!isAvenged);
		button->setLocalTitleText(i18nt(isAvenged ? 490062 : 490061));
	}
	void showReport() const
	{
		if (report_["detail"].empty())
			ZadaDShowMsgTip(i18nt(812018));
		else
			gUIMgr->showBox<CompetionBattleReport>({.report = report_});
	}
	void showPlayer() const
	{
		int64_t uid = report_["opponentInfo"]["uid"].toWhole();
		// A robot's profile has to be fetched first; the listener for
		// MESSAGE_COMPETITION_ROBOT_DATA then opens the box. For a real player the box opens at
		// once with the uid.
		if (report_["opponentInfo"]["isRobot"].toBool())
			ctrl<competitionCtrl>().getRobotInfo(uid);
		else
			gUIMgr->showBox<PlayerInfoView>({.uid = uid});
	}
	Value report_;
};

} // namespace

SentryTowerMainView::SentryTowerMainView(Node &layout) : topBottomBarPanel(layout)
{
	ZadaDShowCountDownIconAni(child("iconTime"));
	setTopBarStyle(2, i18nt(981013));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::PVP_STA, ResourceIDEnum::TROPHY});
	setIsTopBarSwallowRes(true);
	setBottomBarStyle(2);
	setBottomBarSelect(gMainMenuBottomTab::NONE);
	child<Button>("btnRule")->setClickCallback([] { gUIMgr->showBox("SentryTowerLevelUpView"); });
	child<Button>("btnAttain")->setClickCallback([] { ctrl<competitionCtrl>().competitionCollectTower(); });
}

void SentryTowerMainView::onInit(const Args &)
{
	// Draws what the controller already holds, so the screen is filled before the server answers
	// the request below.
	refreshTopLayout();
	refreshReportLayout();
	ctrl<competitionCtrl>().getSentryTowerInfo();
	// The stored amounts and the time left are worked out anew by competitionCtrl at each tick,
	// without a request to the server.
	node.schedule([this](double) { refreshResource(), updateCollect(); }, 1);
}

void SentryTowerMainView::onRestore()
{
	ctrl<competitionCtrl>().getSentryTowerInfo();
}

void SentryTowerMainView::onShow(bool first)
{
	topBottomBarPanel::onShow(first);
	// On the first show onInit has just sent the request, so a second one would be wasted.
	if (!first)
		lookAtNews();
}

// Who has attacked meanwhile may have robbed the tower; and what is seen needs no dot.
void SentryTowerMainView::lookAtNews()
{
	// The listener for the tower data calls this too, so another request follows an answer for as
	// long as hasNewReport stays true. A hidden screen does not ask.
	if (node.isVisible() && ctrl<competitionCtrl>().hasNewReport())
		ctrl<competitionCtrl>().getSentryTowerInfo();
}

void SentryTowerMainView::onMessageListener()
{
	listen("MESSAGE_COMPETITION_TOWER_DATA", [this](const Value &) {
		refreshTopLayout();
		refreshReportLayout();
		lookAtNews();
	});
	listen("MESSAGE_COMPETITION_TOWER_COLLECT", [this](const Value &message) { onCollectTower(message["reward"]); });
	listen("MESSAGE_COMPETITION_REVENGE", [](const Value &message) {
		auto &data = ctrl<competitionCtrl>();
		// The message brings just the report's id; the opponent is the one competitionCtrl holds
		// as current at this moment.
		gUIMgr->show<CompetitionMatchInfoView>(
			{.opponent = data.getCurrOpponent(), .isRevenge = true, .reportID = message["reportID"].toWhole()});
	});
	listen("MESSAGE_COMPETITION_ROBOT_DATA", [this](const Value &message) { openRobotPlayerInfo(message["content"]); });
}

void SentryTowerMainView::refreshTopLayout()
{
	auto posts = ctrl<ChapterBattleCtrl>().getPosts();
	setLocalString(child<Label>("labStageName"), i18nt(490095, {{"num", posts.count}}));
	setLocalString(child<Label>("labStageDesc"), i18nt(490067, {{"num", posts.taxAdd}}));
	refreshResource();
	updateCollect();
}

void SentryTowerMainView::refreshResource()
{
	auto &data = ctrl<competitionCtrl>();
	int index = 0;
	for (const auto &row : data.getTowerData()) {
		// Data rows beyond the two in the layout are dropped instead of reading past resourceRows.
		if (index >= int(std::size(resourceRows)))
			break;
		// The increment here is needed by the next line: names count from 0, getCurStorageByIndex
		// from 1. Gold thus uses resourceRows[0] and storage index 1, food 1 and 2.
		Ref<Node> on = child(resourceRows[index++]);
		double stored = data.getCurStorageByIndex(index);
		childOf<Label>(*on, "lblPerHour")->setString("x" + groupThousands(row.produce));
		childOf<Label>(*on, "lblStorage")->setString(groupThousands(int64_t(stored)) + "/" + groupThousands(row.storage));
		// With 300 stored of 1200 the bar stands at 25. A capacity of 0 gives an empty bar instead
		// of a division by zero.
		childOf<ProgressBar>(*on, "probarStorage")->setPercent(row.storage ? 100 * stored / double(row.storage) : 0);
	}
}

void SentryTowerMainView::updateCollect()
{
	double left = ctrl<competitionCtrl>().getCollectRemainTime();
	// Button and countdown swap at one second left, not at zero, so 0.4 seconds already allow
	// collecting.
	child<Button>("btnAttain")->setEnabled(left < 1);
	child("nodeTime")->setVisible(left >= 1);
	child<Label>("labTime")->setString(ZadaDGetRemainTimeString(left));
}

void SentryTowerMainView::onCollectTower(const Value &reward)
{
	// The amounts and the countdown are drawn anew before the icons start to fly.
	refreshTopLayout();
	for (const Value &one : reward.items()) {
		int64_t id = one["id"].toWhole();
		// Other rewards have no row here to fly from, and a count below 1 has nothing to show.
		if (one["count"].toWhole() < 1 || (id != ResourceIDEnum::GOLD && id != ResourceIDEnum::FOOD))
			continue;
		// The comparison serves as the index: false is 0, the gold row, and true is 1, the food
		// row.
		Ref<Node> icon = childOf<Node>(*child(resourceRows[id == ResourceIDEnum::FOOD]), "spStorage");
		GlobalAniMgr::playResAndTopViewAni(node, icon->toWorld({20, 20}), id, ctrl<PlayerResourceCtr>().getResource(id));
	}
}

void SentryTowerMainView::refreshReportLayout()
{
	auto reports = ctrl<competitionCtrl>().getWarReportList();
	// A null list differs from an empty one: here nothing is touched, while an empty list shows
	// nodeNone.
	if (!reports)
		return;
	child("nodeNone")->setVisible(reports->empty());
	child<ScrollView>("scrollViewRecord")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<WarReportItem>(child("_nodeItem"), *reports),
						   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

void SentryTowerMainView::openRobotPlayerInfo(const Value &content)
{
	Opponent robot = Opponent::from(content);
	// The box is filled right away through onPlayerInfo with a profile built from the robot's
	// data.
	gUIMgr->showBox<PlayerInfoView>({.uid = robot.info["uid"].toWhole(), .isRobot = true})->onPlayerInfo({}, robotProfile(robot));
}

} // namespace game
