#include "app/game/competition/rankRewards.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/recoveryRead.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<CompetitionLevelChangeView> standingChange{"CompetitionLevelChangeView"};
const Screen<CompetitionMainRewardView> season{"CompetitionMainRewardView"};

namespace {

class CompetitionRankRewardItem : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &row, int)
	{
		int rankID = row["rankID"].toInt();
		child("bgCurrent")->setVisible(ctrl<competitionCtrl>().getCurRankId() == rankID);
		child<Sprite>("iconStage")->setSpriteFrame(competitionRead::rank_getRankIcon(rankID), false);
		setLocalString(child<Label>("labStageName"), competitionRead::rank_getRankName(rankID));
		auto [low, high] = competitionRead::rank_getRankCupRangeMinMax(rankID);
		child<Label>("labCup")->setString(groupThousands(low) + "+");
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(competitionRead::rank_getBoxReward(rankID)),
											  .parent = child("layoutRewards"),
											  .scale = 0.62});
	}
};

// What the box of the day holds at each rank.
class CompetitionRankRewardView : public touchPanel {
public:
	explicit CompetitionRankRewardView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		const Value rules = recoveryRead::getIntroduceCfg(introduceDef::SystemIntroduceType::COMPETITION_BOX);
		setLocalString(child<Label>("txtDescript"), i18nt(rules["introduceDescrible"].at(1)["des"]));
		child<ScrollView>("scrollViewItemLise")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<CompetitionRankRewardItem>(child("itemStage"), competitionRead::rank_getAllRankCfgs()));
	}
};
const Screen<CompetitionRankRewardView> ranks{"CompetitionRankRewardView"};

struct CompetitionGroupRewardView : CompetitionMainRewardView {
	using CompetitionMainRewardView::CompetitionMainRewardView;
};
const Screen<CompetitionGroupRewardView> groupSeason{"CompetitionGroupRewardView"};

} // namespace

void CompetitionLevelChangeView::onInit(const Args &args)
{
	for (auto [icon, label, rankID] :
		 {std::tuple("iconTrophyBefore", "labBefore", args.oldStage), {"iconTrophyAfter", "labAfter", args.newStage}}) {
		child<Sprite>(icon)->setSpriteFrame(competitionRead::rank_getRankIcon(rankID), false);
		setLocalString(child<Label>(label), competitionRead::rank_getRankName(rankID));
	}
	child("iconTrophyBefore")->setScale(args.isWin ? 0.85 : 1);
	child("iconTrophyAfter")->setScale(args.isWin ? 1 : 0.85);
	setLocalString(child<Label>("labDesc1"), i18nt(args.isWin ? 490109 : 490111));
	setLocalString(child<Label>("labDesc2"), i18nt(args.isWin ? 490110 : 490112));
	child("iconWin")->setVisible(args.isWin);
	child("iconLose")->setVisible(!args.isWin);
}

CompetitionMainRewardView::CompetitionMainRewardView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { closePanel(); });
}

void CompetitionMainRewardView::onInit(const Args &args)
{
	resItemFactory::createItemsWithParam(
		{.resCfgs = resItemFactory::thingsOf(args.rewards), .parent = child("layoutReward"), .scale = 0.9});
}

} // namespace game
