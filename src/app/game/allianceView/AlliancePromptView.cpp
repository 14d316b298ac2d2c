/*
 * Asks or greets in one box for four occasions, told apart by the type in args_. onInit sets the
 * text, the warnings and whether one can cancel; confirm then acts by the same type. Leaving takes
 * two steps: confirm sends the request, and the box closes and jumps on only when the success
 * message arrives.
 */
#include "app/game/allianceView/AlliancePromptView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"

#include <algorithm>

namespace game {

const Screen<AlliancePromptView> alliancePromptViewScreen{"AlliancePromptView"};

// Whoever stands highest after the player, the first of several; "": nobody else is there.
static std::string nextLeader()
{
	// A copy, so that the player can be struck out without changing the controller's list.
	AllianceMembers others = ctrl<AllianceCtrl>().getMemberList();
	std::erase_if(others, [](auto &one) { return ctrl<PlayerBaseCtr>().isOwn(one.uid); });
	// The lowest position number ranks highest.
	auto next = std::ranges::min_element(others, {}, &AllianceMemberInfo::position);
	return next == others.end() ? "" : next->nickname;
}

AlliancePromptView::AlliancePromptView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });
	child<Button>("btnCancel")->setClickCallback([this] { closePanel(); });
}

void AlliancePromptView::onInit(const Args &args)
{
	args_ = args;
	// In the order of Type, which starts at 1: OP_TYPE_EXIT is 3 and takes texts[2], 810020. A new
	// type needs its text at the same place.
	constexpr int texts[] = {810018, 810095, 810020, 810097};
	auto &data = ctrl<AllianceCtrl>();
	alliance::showBadge(node, data.getAllianceInfo().flagID, data.getAllianceInfo().patternID);
	// Only handing over the lead names a member. If he can't be found, the alliance's name is used
	// as in the other cases.
	auto next = args.type == OP_TYPE_APPROVE_LEADER ? data.getMemberInfo(args.uid) : std::nullopt;
	std::string name = next ? next->nickname : data.getAllianceName();
	setLocalString(child<Label>("labContent"), i18nt(texts[args.type - 1], {{"name", name}}));
	std::string heir = data.getSelfPosition() == AlliancePositionEnum::LEADER ? nextLeader() : "";
	setLocalString(child<Label>("labWarning"), heir.empty() ? i18nt(810021) : i18nt("alliance_next_leader", {{"name", heir}}));
	// Only two are warned when leaving: the last member, by text 810021, and a leader with others
	// left, who reads the name of his heir.
	child("labWarning")->setVisible(args.type == OP_TYPE_EXIT && (data.getMemberCount() == 1 || !heir.empty()));
	auto &duel = ctrl<ActivityAllianceDuelCtrl>();
	// The stage is read only if a duel exists.
	bool isDuelOn =
		duel.isAnyActivityExist() && duel.getAnyActivityInfo().getStageCurrent() < gActivityAllianceDuelStage::CALCULATED;
	setLocalString(child<Label>("labDuel"), i18nt("alliance_leave_duel"));
	child("labDuel")->setVisible(args.type == OP_TYPE_EXIT && isDuelOn && duel.getInfo().selfDamage > 0);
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
	// Runs however the box was closed, so a reward isn't lost when the player doesn't press
	// confirm.
	alliance::showFirstReward(args_.reward);
}

} // namespace game
