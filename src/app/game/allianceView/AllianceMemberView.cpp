/*
 * Shows either the members of the alliance or its applicants; onInit chooses by ViewType and asks
 * for the data. showMembers rebuilds its rows from AllianceCtrl, while showApplies works from
 * applies_ and codes_, which are kept here and fed by messages. The buttons in an applicant's row
 * only send requests. The row changes when the answer arrives: success removes it, a failed
 * agreement keeps it and shows the reason if it is a known one.
 */
#include "app/game/allianceView/AllianceMemberView.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/allianceView/AllianceAppointmentView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"

#include <algorithm>
#include <tuple>

namespace game {

const Screen<AllianceMemberView> allianceMemberViewScreen{"AllianceMemberView"};

namespace {

std::string ago(int64_t moment)
{
	return ZadaDChatTimeFormat(double(alliance::secondsSince(moment)), true);
}

void letThrough(const Ref<Button> &button, const Ref<ButtonGroup> &group) // a drag that begins on it moves the list
{
	button->passDrags();
	button->setButtonGroup(group);
}

class AllianceMemberMemberListItem : public View {
public:
	struct Record {
		AllianceMemberInfo member;
		bool hasPermission = false;   // the player may manage this one
		bool existPermission = false; // this one or another
	};
	explicit AllianceMemberMemberListItem(Node &row) : View(row), trophies_(child("nodePower")->getPositionX())
	{
		letThrough(child<Button>("btnConfirm"), make<ButtonGroup>());
		child<Button>("btnConfirm")->setClickCallback([this] { gUIMgr->showBox<AllianceAppointmentView>({uid_}); });
	}
	void init(const Record &record, int)
	{
		uid_ = record.member.uid;
		node.as<alliance::AllianceMemberInfoItem>()->initPlayerItem(record.member);
		child("bgItemPlayer")->setVisible(ctrl<PlayerBaseCtr>().isOwn(uid_));
		constexpr double widthOfButton = 140;
		child("btnConfirm")->setVisible(record.hasPermission);
		// Counted from the place in the layout, which the constructor has read, so filling a row
		// again doesn't move it further. If no row has a button, the trophies shift 140 to the
		// right into the free room. If at least one has, they stay put in all rows and remain in
		// one column.
		child("nodePower")->setPositionX(trophies_ + (record.existPermission ? 0 : widthOfButton));
		child("imgOnlineState")->setVisible(record.member.isOnline);
		child("imgOfflineState")->setVisible(!record.member.isOnline);
		setLocalString(child<Label>("labOnlineState"),
					   record.member.isOnline ? i18nt(560064) : Value(ago(record.member.endOnlineTime)));
	}

private:
	// Set by init and read at the click, so the button acts for the member the row shows at that
	// time.
	int64_t uid_ = 0;
	double trophies_; // where they stand
};

class AllianceMemberApplyListItem : public View {
public:
	struct Record {
		AllianceMemberInfo member;
		int code = 0; // of a refused agreement
	};
	explicit AllianceMemberApplyListItem(Node &row) : View(row)
	{
		auto group = make<ButtonGroup>();
		letThrough(child<Button>("btnAgree"), group);
		letThrough(child<Button>("btnRefuse"), group);
		child<Button>("btnAgree")->setClickCallback([this] {
			// When the alliance is full the player is told so at once and no request is sent.
			if (ctrl<AllianceCtrl>().isMemberFull())
				ZadaDShowMsgTip(i18nt(332855));
			else
				ctrl<AllianceCtrl>().agreeJoin(uid_);
		});
		child<Button>("btnRefuse")->setClickCallback([this] { ctrl<AllianceCtrl>().refuseApply(uid_); });
	}
	void init(const Record &record, int)
	{
		uid_ = record.member.uid;
		node.as<alliance::AllianceMemberInfoItem>()->initPlayerItem(record.member);
		child<Label>("labApprovalTime")->setString(ago(record.member.applyTime));
		// Only the codes listed in stateOf end an application: 2853 hides nodeApprovalType and
		// shows text 810048. Any other code, also the 0 of a row without a failure, keeps the node
		// and leaves the label empty.
		Value state = stateOf(record.code);
		child("nodeApprovalType")->setVisible(!state);
		setLocalString(child<Label>("labState"), state ? i18nt(state) : Value(""));
	}

private:
	static Value stateOf(int code) // the text of an application that has come to its end
	{
		switch (code) {
		case 2852: return 810049; // he has joined another one
		case 2853: return 810048; // somebody else has let him in
		case 2855: return 810087; // he doesn't apply any more
		default: return {};
		}
	}
	int64_t uid_ = 0;
};

} // namespace

AllianceMemberView::AllianceMemberView(Node &layout) : touchPanel(layout) {}

void AllianceMemberView::onInit(const Args &which)
{
	type_ = which.toInt(ViewType::All);
	bool isApply = type_ == ViewType::Apply;
	setLocalString(child<Label>("txtTitle"), i18nt(isApply ? 810061 : 810037));
	child("nodeMemberScrollView")->setVisible(!isApply);
	child("nodeApprovalScrollView")->setVisible(isApply);
	// Hidden until the applications are known; an empty list before the answer says nothing.
	child("labelNoRecord")->setVisible(false);
	// What the controller holds is shown first; the answer to the request below then replaces it.
	showMembers();
	ctrl<AllianceCtrl>().getOwnMemberList();
	if (isApply)
		ctrl<AllianceCtrl>().getApplyList();
}

void AllianceMemberView::onMessageListener()
{
	for (const char *message : {"MESSAGE_ALLIANCE_MEMBERLIST", "MESSAGE_ALLIANCE_UPDATE_MEMBERDATA", "MESSAGE_ALLIANCE_DATA"})
		listen(message, [this](const Value &) { showMembers(); });
	listen("MESSAGE_ALLIANCE_APPLYLIST", [this](const Value &message) {
		applies_ = fromRecord<AllianceMembers>(message["applyList"]);
		showApplies();
	});
	listen("MESSAGE_ALLIANCE_ADDAPPLYLIST", [this](const Value &message) {
		auto apply = fromRecord<AllianceMemberInfo>(message["applyInfo"]);
		// Somebody who applies again replaces his earlier entry, so each uid is listed once.
		std::erase_if(applies_, [&](auto &one) { return one.uid == apply.uid; });
		applies_.push_back(apply);
		showApplies();
	});
	listen("MESSAGE_ALLIANCE_AGREEAPPLYJOIN", [this](const Value &message) { remove(message["uid"].toWhole()); });
	listen("MESSAGE_ALLIANCE_REFUSEAPPLYJOIN", [this](const Value &message) { remove(message["uid"].toWhole()); });
	listen("MESSAGE_ALLIANCE_AGREEAPPLYJOINERROR", [this](const Value &message) {
		// The applicant stays in the list, and his code is kept apart from applies_, so it
		// survives when a new list replaces that one.
		codes_[message["uid"].toWhole()] = message["code"].toInt();
		showApplies();
	});
}

void AllianceMemberView::onRestore()
{
	if (ctrl<AllianceCtrl>().isJoinAlliance()) // else it comes with the rest
		ctrl<AllianceCtrl>().getOwnMemberList();
}

void AllianceMemberView::showMembers()
{
	auto &data = ctrl<AllianceCtrl>();
	std::vector<AllianceMemberMemberListItem::Record> rows;
	for (const AllianceMemberInfo &member : data.getMemberList())
		rows.push_back(
			{member, allianceRead::hasPermissionByList(data.getSelfPosition(), data.getSelfPermissions(), member.position)});
	// More trophies come first, then the lower position number, then the higher level; the minus
	// signs turn the order round. With 300 trophies each, position 2 stands before position 3, and
	// somebody with 400 before both. Full ties keep the controller's order.
	std::stable_sort(rows.begin(), rows.end(), [](auto &a, auto &b) {
		auto key = [](const AllianceMemberInfo &one) { return std::tuple(-one.trophyNum, one.position, -one.playerLev); };
		return key(a.member) < key(b.member);
	});
	// This needs a second pass, as it is known only when all rows have been looked at.
	bool existPermission = std::any_of(rows.begin(), rows.end(), [](auto &row) { return row.hasPermission; });
	for (auto &row : rows)
		row.existPermission = existPermission;
	setLocalString(child<Label>("labCount"), i18nt(810031, {{"num1", rows.size()}, {"num2", allianceRead::getMemberLimit()}}));
	child("nodeMemberScrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<AllianceMemberMemberListItem>(child("nodeMemberItem"), rows),
						   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

void AllianceMemberView::showApplies()
{
	// Sorted at each showing, so it doesn't matter in which order the messages delivered the
	// applicants.
	std::stable_sort(applies_.begin(), applies_.end(), [](auto &a, auto &b) { return a.applyTime < b.applyTime; });
	std::vector<AllianceMemberApplyListItem::Record> rows;
	// Looked up with contains first, because the brackets alone would add an entry for everybody
	// without a code.
	for (const AllianceMemberInfo &apply : applies_)
		rows.push_back({apply, codes_.contains(apply.uid) ? codes_[apply.uid] : 0});
	// The type is checked too, since applications can be announced while the members are shown.
	child("labelNoRecord")->setVisible(rows.empty() && type_ == ViewType::Apply);
	child("nodeApprovalScrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<AllianceMemberApplyListItem>(child("nodeApplyItem"), rows),
						   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

void AllianceMemberView::remove(int64_t uid)
{
	// A uid that isn't listed changes nothing; the rows are just built again.
	std::erase_if(applies_, [&](auto &one) { return one.uid == uid; });
	showApplies();
}

} // namespace game
