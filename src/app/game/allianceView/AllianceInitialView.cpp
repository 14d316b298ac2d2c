#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/util/nodes.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

// Where a lord without an alliance begins: he founds one or looks for one. As soon as he has one, its hall opens.
class AllianceInitialView : public topBarPanel {
public:
	explicit AllianceInitialView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(2, i18nt(810007));
		setTopBarDetail(introduceDef::SystemIntroduceType::ALLIANCE);
		setTopBarResType({ResourceIDEnum::CRYSTAL});
		alliance::showHousekeeper(child("imgHousekeeper"), i18nt(810006), true);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(allianceRead::getFirstRewardList()), .parent = child("rowRewards")});
		child<Button>("btnCreate")->setClickCallback([] { gUIMgr->showBox("AllianceCreateView"); });
		child<Button>("btnAdd")->setClickCallback([] { gUIMgr->show("AllianceRecommendView"); });
	}
	void onInit(const Args &)
	{
		child("nodeReward")->setVisible(false); // until it is known that it is his first one
		ctrl<AllianceCtrl>().getInfo();
	}

private:
	bool customNavigateBackHandler() override { return true; } // as in the hall
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_GETINFO",
			   [this](const Value &message) { child("nodeReward")->setVisible(message["isFirstJoin"].toBool()); });
		listen("MESSAGE_ALLIANCE_DATA", [](const Value &) {
			if (!isFighting()) // else when he is back
				ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
		});
	}
	void onShow(bool first) override
	{
		if (!first && ctrl<AllianceCtrl>().isJoinAlliance()) // a battle is over; it may lead elsewhere in this frame
			util::delayCallWithArgs(*this, 0, [] {
				if (auto top = gUIMgr->getStackTop(); top && top->_name == "AllianceInitialView")
					ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
			});
	}
};
const Screen<AllianceInitialView> allianceInitialViewScreen{"AllianceInitialView"};

} // namespace

} // namespace game
