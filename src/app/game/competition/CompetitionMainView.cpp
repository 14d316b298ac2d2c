#include "app/game/competition/CompetitionMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/CompetitionDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/TimeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/ServerEnum.h"

namespace game {

const Screen<CompetitionMainView> screen{"CompetitionMainView"};
const Screen<CompetitionMainView> entrance{"TournamentEntranceView", "CompetitionMainView"};

namespace {

int64_t powerOfParty(int partyType)
{
	Value party = ctrl<HeroPartyCtrl>().getParty(partyType);
	return party ? competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party).power : 0;
}

// One competition (CompetitionConfig::Kind); 0: the card that tells of more to come.
class CompetitionMainItem : public View {
public:
	using Record = int;
	explicit CompetitionMainItem(Node &on) : View(on)
	{
		child<Button>("btnCompetition")->setMovableClickDisabled(true);
		child<Button>("btnCompetition")->setClickCallback([this] { enter(); });
	}
	void init(const int &type, int)
	{
		type_ = type;
		child("competitionInfo")->setVisible(type != 0);
		child("btnCompetition")->setVisible(type != 0);
		child("txtNoOpen")->setVisible(type == 0);
		child<Sprite>("imgPKlList")->setSpriteFrame("scene_competition_" + std::to_string(type), false);
		if (type == CompetitionConfig::competitionTrophy)
			showLadder();
		updateReaminTime();
	}
	void updateReaminTime()
	{
		auto time = ctrl<competitionCtrl>().getCompetitionTime();
		if (type_ != CompetitionConfig::competitionTrophy || !time)
			return;
		std::string left = ZadaDGetRemainTimeString(double(std::max<int64_t>(time->dieTime - ctrl<TimeCtrl>().getServerTime(), 0)));
		setLocalString(child<Label>("txtCountDown"), i18nt(time->state == CompetitionTimeStateEnum::MATCH_CLOSE ? 490023 : 490024, {{"Time", left}}));
	}

private:
	void showLadder()
	{
		auto &data = ctrl<competitionCtrl>();
		setLocalString(child<Label>("txtRankTitle"), i18nt(490001));
		child("txtStateTip")->setVisible(false);
		child<Sprite>("iconCup")->setSpriteFrame(CompetitionConfig::cupIcon(type_), false);
		child<Label>("numCupData")->setString(std::to_string(data.getTrophyNum()));
		child<Sprite>("iconHead")->setSpriteFrame(competitionRead::rank_getRankIcon(data.getCurRankId()), false);
		setLocalString(child<Label>("txtName"), competitionRead::rank_getRankName(data.getCurRankId()));
		child<Label>("numDefen")->setString(ZadaDConvertNumberWithIndentation(double(powerOfParty(HeroPartyCtrl::PartyType::PVP))));
		HintButton::extend(child<Button>("btnCompetition"), gHintType::COMPETITION_TROPHY);
	}
	void enter()
	{
		if (type_ == CompetitionConfig::competitionTrophy)
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::COMPETITION);
	}

	int type_ = 0;
};

} // namespace

CompetitionMainView::CompetitionMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(100074));
	setTopBarResType({});
	node.schedule([this](double) { updateTimes(); }, 1);
}

void CompetitionMainView::onMessageListener()
{
	listen("MESSAGE_COMPETITION_ON_GET_SHOW_INFO", [this](const Value &) { fill(); });
	listen("MESSAGE_COMPETITION_UPDATE_MAIN_VIEW", [this](const Value &) { initView(); });
}

void CompetitionMainView::initView()
{
	fill();
	ctrl<competitionCtrl>().competitionGetShowInfo();
}

void CompetitionMainView::fill()
{
	std::vector<int> cards{CompetitionConfig::competitionTrophy, 0};
	child<ScrollView>("scrollViewRank")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<CompetitionMainItem>(child("competitionItem"), cards), {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

void CompetitionMainView::updateTimes()
{
	for (const Ref<Node> &card : child<ScrollView>("scrollViewRank")->as<commonAutoScrollList>()->getChildrenByUse())
		card->as<CompetitionMainItem>()->updateReaminTime();
}

} // namespace game
