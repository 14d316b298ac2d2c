#include "app/game/allianceView/AlliancePromptView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"

namespace game {

const Screen<AlliancePromptView> screen{"AlliancePromptView"};

AlliancePromptView::AlliancePromptView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });
	child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
}

void AlliancePromptView::onInit(const Args &args)
{
	args_ = args;
	constexpr int texts[] = {810018, 810095, 810020, 810097};
	auto &data = ctrl<AllianceCtrl>();
	alliance::showBadge(node, data.getAllianceInfo().flagID, data.getAllianceInfo().patternID);
	setLocalString(child<Label>("labContent"), i18nt(texts[args.type - 1], {{"name", data.getAllianceName()}}));
	child("labWarning")->setVisible(args.type == OP_TYPE_EXIT && data.getMemberCount() == 1);
	child("btnCancel")->setVisible(args.type == OP_TYPE_EXIT || args.type == OP_TYPE_APPROVE_LEADER);
}

void AlliancePromptView::onMessageListener()
{
	listen("MESSAGE_ALLIANCE_EXIT_SUCCEED", [this](const Value &) {
		closePanel();
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
	});
}

void AlliancePromptView::confirm()
{
	if (args_.type == OP_TYPE_EXIT) // it stays until he has left
		return ctrl<AllianceCtrl>().exit();
	if (args_.type == OP_TYPE_APPROVE_LEADER)
		ctrl<AllianceCtrl>().setMemberPosition(args_.uid, AlliancePositionEnum::LEADER);
	closePanel();
}

void AlliancePromptView::onDestroy(bool cleanup, bool byExit)
{
	touchPanel::onDestroy(cleanup, byExit);
	alliance::showFirstReward(args_.reward);
}

} // namespace game
