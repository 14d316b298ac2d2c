/*
 * Lets a player with the needed rights give another member a new position or remove him from the
 * alliance. show() builds the list from the fixed steps, keeping those the player may grant plus
 * the one the member has. A tap goes to choose(), which either sets the position through the
 * controller or opens a prompt for handing over the lead. Updates of the member data run show()
 * again, which closes the view when there is nothing left to decide.
 */
#include "app/game/allianceView/AllianceAppointmentView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/allianceView/AlliancePromptView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"

namespace game {

const Screen<AllianceAppointmentView> allianceAppointmentViewScreen{"AllianceAppointmentView"};

namespace {

// What a member can become, in the order of the list.
struct Choice {
	int permission, text, position;
};
// Each entry joins the right that is needed with the position it gives. choose() finds the entry
// by its permission, so no two may share one.
constexpr Choice steps[] = {{PermissionEnum::APPROVE_LEADER, 810051, AlliancePositionEnum::LEADER},
							{PermissionEnum::APPROVE_DEPUTY_LEADER, 810041, AlliancePositionEnum::DEPUTY_LEADER},
							{PermissionEnum::APPROVE_ELITE, 810042, AlliancePositionEnum::ELITE},
							{PermissionEnum::APPROVE_ORDINARY, 810043, AlliancePositionEnum::ORDINARY}};

class AllianceAppointmentItem : public View {
public:
	struct Record {
		Choice step;
		bool isSelf = false; // he has this position
	};
	using View::View;
	void init(const Record &record, int)
	{
		auto button = child<Button>("btnPosition");
		button->passDrags();
		button->setLocalTitleText(i18nt(record.step.text));
		// The position he already has can be seen but not tapped.
		button->setEnabled(!record.isSelf);
		child("bgCouncilPattern")->setVisible(record.isSelf);
	}
};

} // namespace

void AllianceAppointmentView::onInit(const Args &args)
{
	uid_ = args.uid;
	child<Button>("btnRemove")->setClickCallback([this] {
		ctrl<AllianceCtrl>().kickOut(uid_);
		closePanel();
	});
	show();
}

void AllianceAppointmentView::onMessageListener()
{
	listen("MESSAGE_ALLIANCE_UPDATE_MEMBERDATA", [this](const Value &) { show(); });
}

void AllianceAppointmentView::show()
{
	auto &data = ctrl<AllianceCtrl>();
	auto member = data.getMemberInfo(uid_);
	// This also guards the uses of member below, which need an existing one.
	if (!member || member->position == AlliancePositionEnum::LEADER) // he is gone, or has got the lead
		return closePanel();
	setLocalString(child<Label>("labMember"), member->nickname);
	// Both must agree: the player's right in general, and the rule for his position towards the
	// position of this member.
	auto isAllowed = [&](int permission) {
		return data.hasPermission(permission) &&
			   allianceRead::hasPermission(data.getSelfPosition(), permission, member->position);
	};
	std::vector<AllianceAppointmentItem::Record> rows;
	for (const Choice &step : steps)
		if (bool isSelf = step.position == member->position; isSelf || isAllowed(step.permission))
			rows.push_back({step, isSelf});
	child("btnRemove")->setVisible(isAllowed(PermissionEnum::KICKOUT_ALLIANCE_PERSON));
	child("scrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<AllianceAppointmentItem>(
			child("nodeItem"), rows, [this](AllianceAppointmentItem &row, const AllianceAppointmentItem::Record &record, int) {
				// The permission is copied into the callback, because record is only a reference
				// and the tap comes later.
				row.child<Button>("btnPosition")->setClickCallback([this, permission = record.step.permission] {
					choose(permission);
				});
			}));
}

void AllianceAppointmentView::choose(int permission)
{
	for (const Choice &step : steps) {
		if (step.permission != permission)
			continue;
		// The lead isn't handed over directly: the prompt gets the member's uid and takes it from
		// there. The other positions are sent at once.
		if (step.position == AlliancePositionEnum::LEADER) {
			gUIMgr->showBox<AlliancePromptView>({.type = AlliancePromptView::OP_TYPE_APPROVE_LEADER, .uid = uid_});
		} else {
			ctrl<AllianceCtrl>().setMemberPosition(uid_, step.position);
		}
	}
}

} // namespace game
