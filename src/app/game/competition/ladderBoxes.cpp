#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/competition/warReport.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

#include <algorithm>

// Boxes of the trophy ladder that only tell something.
namespace game {

namespace {

// What the box of the day holds at one rank.
class CompetitionBoxRewardView : public touchPanel {
public:
	struct Args {
		int rankID = 1;
		static Args from(const Value &data) { return {data["rankID"].toInt(1)}; }
	};
	explicit CompetitionBoxRewardView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Args &args) { initRewardData(args.rankID); }
	void initRewardData(int rankID)
	{
		constexpr size_t full = 1; // of its three pictures
		child<Sprite>("iconBoxFull")->setSpriteFrame(competitionRead::getRankBoxImg(rankID)[full], false);
		setLocalString(child<Label>("labStageName"), competitionRead::rank_getRankName(rankID));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(competitionRead::rank_getBoxReward(rankID)),
											  .parent = child("layoutReward"),
											  .scale = 0.9});
	}
};
const Screen<CompetitionBoxRewardView> box{"CompetitionBoxRewardView"};

// A rank, the trophies that it takes, and the way to what its box holds.
class CompetitionSegmentRewardItem : public View {
public:
	using Record = Value;
	explicit CompetitionSegmentRewardItem(Node &row) : View(row)
	{
		auto button = child<Button>("btnBox");
		button->passDrags();
		button->setClickCallback([this] { gUIMgr->showBox<CompetitionBoxRewardView>({rankID_}); });
	}
	void init(const Value &row, int)
	{
		int rankID = rankID_ = row["rankID"].toInt();
		auto [low, high] = competitionRead::rank_getRankCupRangeMinMax(rankID);
		child("bgCurrent")->setVisible(ctrl<competitionCtrl>().getCurRankId() == rankID);
		child<Sprite>("iconStage")->setSpriteFrame(competitionRead::rank_getRankIcon(rankID), false);
		setLocalString(child<Label>("labStageName"), competitionRead::rank_getRankName(rankID));
		bool isLast = rankID == competitionRead::rank_getMaxRankID();
		child<Label>("labCup")->setString(groupThousands(low) + (isLast ? "+" : "~" + groupThousands(high)));
	}

private:
	int rankID_ = 1;
};

// The whole ladder, under its rules.
class CompetitionSegmentRewardView : public touchPanel {
public:
	explicit CompetitionSegmentRewardView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		auto rules = DescriptionManager::getDescription(introduceDef::SystemIntroduceType::COMPETITION).data;
		setLocalString(child<Label>("txtTitle"), i18nt(rules.title));
		std::string all;
		for (const auto &rule : rules.text)
			all += (all.empty() ? "" : "\n") + i18n(rule);
		child<Label>("labRules")->setString(all);
		UIUtil::fitColumn(*child<ScrollView>("scrollRules"), *child<Container>("colRules"));
		child<ScrollView>("scrollRules")->jumpToTop();
		child<ScrollView>("scrollViewItemLise")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<CompetitionSegmentRewardItem>(child("itemStage"), competitionRead::rank_getAllRankCfgs()));
	}
};
const Screen<CompetitionSegmentRewardView> segments{"CompetitionSegmentRewardView"};

// Where the player stands when a season begins.
class CompetitionTrophyUpView : public touchPanel {
public:
	explicit CompetitionTrophyUpView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		auto &data = ctrl<competitionCtrl>();
		child<Sprite>("imgIcon")->setSpriteFrame(competitionRead::rank_getRankIcon(data.getCurRankId()), false);
		setLocalString(child<Label>("labLevel"), competitionRead::rank_getRankName(data.getCurRankId()));
		child<Label>("labelScore")->setString("X" + groupThousands(data.getTrophyNum()));
	}
};
const Screen<CompetitionTrophyUpView> standing{"CompetitionTrophyUpView"};

// A fight of the ladder in one line; a tap shows both sides.
class CompetitionHistoryItem : public View {
public:
	using Record = Value;
	explicit CompetitionHistoryItem(Node &on) : View(on)
	{
		ZadaDChangeTextToHtml(child<Label>("labName"));
		auto button = child<Button>("btnItem");
		button->passDrags();
		button->setClickCallback([this] {
			if (!report_["detail"].empty())
				gUIMgr->showBox<CompetionBattleReport>({.report = report_});
		});
	}
	void init(const Value &report, int)
	{
		report_ = report;
		const Value &rival = report["opponentInfo"];
		bool isWin = report["isWin"].toBool();
		UIUtil::updateHeadNode(*child("nodePlayerHead"), rival);
		double ago = double(std::max<int64_t>(ctrl<TimeCtrl>().getServerTime() - report["warTime"].toWhole(), 0));
		child<Label>("labTime")->setString(TimeTools::GetRemainTimeAgoStr(ago));
		setLocalString(child<Label>("labName"),
					   i18nt_html(report["isAttack"].toBool() ? 490018 : 490017, Value::table({{"Name", rival["nickname"]}}),
								  Value::table({{"Name", Value::table({{"fontName", "44_JINGSHI"}})}})));
		child<Sprite>("iconFinal")->setSpriteFrame(isWin ? "icon_fight_won" : "icon_fight_lost", false);
		auto change = child<Label>("labAdd");
		int64_t trophies = std::abs(report["trophyUpNum"].toWhole());
		change->setString((!trophies ? "" : isWin ? "+" : "-") + std::to_string(trophies));
		change->setFontModelName(isWin ? "41_ZENGYI" : "44_JINGSHI");
	}

private:
	Value report_;
};

// All fights of the ladder that are remembered, the last ones first.
class CompetitionReportView : public touchPanel {
public:
	explicit CompetitionReportView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		fill();
		ctrl<competitionCtrl>().getSentryTowerInfo(); // they are written down in the watchtower
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_COMPETITION_TOWER_DATA", [this] { fill(); });
	}
	void fill()
	{
		auto reports = ctrl<competitionCtrl>().getWarReportList();
		child("labEmpty")->setVisible(reports && reports->empty());
		if (reports)
			child<ScrollView>("scrollViewReport")
				->as<commonAutoScrollList>()
				->updateScrollView(cellsOf<CompetitionHistoryItem>(child("nodeItem"), *reports));
	}
};
const Screen<CompetitionReportView> reports{"CompetitionReportView"};

} // namespace

} // namespace game
