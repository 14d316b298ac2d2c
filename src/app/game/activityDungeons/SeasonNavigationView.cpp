#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivitySeasonDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/events/stageTime.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivitySeasonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/widget/Button.h"

namespace game {

using SeasonStage = ActivitySeasonDef::ActivityStage;

namespace {

constexpr int newSeason = 16301; // a red dot: one has begun, and the player hasn't looked at its ways yet

ActivitySeasonCtrl &seasons()
{
	return ctrl<ActivitySeasonCtrl>();
}
Activity current()
{
	return seasons().getActivity(seasons().getCurActivityID());
}

const Hint hint{
	newSeason,
	[](const Value &) { return int(current().isOpen(SeasonStage::BEGIN) && !seasons().getIsNavigateOpen(current().id)); },
	{"MESSAGE_ACTIVITY_SEASON_SYNC", "MESSAGE_SERVER_ACTIVITY_CHECK_UPDATE"}};
const MainBtnWay button{SystemDef::SystemID::SEASON_ACTIVITY, {.skin = [] { return seasons().getEntranceNode(current().id); }}};

} // namespace

// The ways that a season offers, behind its button in the city.
class SeasonNavigationView : public touchPanel {
public:
	explicit SeasonNavigationView(Node &layout) : touchPanel(layout)
	{
		ZadaDChangeTextToHtml(child<Label>("labTime"));
		child<Label>("labTime")->as<LiveText>()->show([] { return stageTimeText(current()); });
		child<Button>("btnStages")->setClickCallback([this] { enterStages(); });
		child<Button>("btnPass")->setClickCallback([this] {
			closePanel();
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ACTIVITY_BATTLEPASS);
		});
	}
	void onInit(const Args &)
	{
		seasons().setIsNavigateOpen(current().id);
		send("MESSAGE_SERVER_ACTIVITY_CHECK_UPDATE");
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_SEASON_SYNC", [this] {
			if (!seasons().getCurActivityIsOpen())
				closePanel();
		});
	}
	void enterStages()
	{
		Activity season = current();
		if (!season.isOpen(SeasonStage::BEGIN))
			return ZadaDShowMsgTip(i18nt(season.isOpen(SeasonStage::NOTICE) ? 781016 : 450010));
		closePanel();
		gUIMgr->show("ActivitySeasonSectionView", Value::table({{"activityID", season.id}}));
	}
};

const Screen<SeasonNavigationView> seasonNavigationViewScreen{"SeasonNavigationView"};

} // namespace game
