/*
 * Holds the player's alliance as one record, which the server sends whole. Actions that change it
 * go through take, which swaps the record, lets the action announce its success and then reports
 * what differs from the old one. Removal from an alliance is told separately, since it may have to
 * wait until a battle or guide is over. Searches and other alliances' data are passed on in
 * messages, with member lists remembered by aid, and a timer follows how long the leader has been
 * away.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"

#include "app/common/helpers/timers.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gamePlay.h"

#include <algorithm>

namespace game {

const Controller<AllianceCtrl> allianceCtrlEntry{"AllianceCtrl", Stage::EARLY};

// --- asking

bool AllianceCtrl::hasPermission(int permission) const
{
	return std::find(own_.permissions.begin(), own_.permissions.end(), permission) != own_.permissions.end();
}

std::optional<AllianceMemberInfo> AllianceCtrl::getMemberInfo(int64_t uid) const
{
	// Handed out as a copy, so it stays valid when the next sync replaces own_.
	for (const AllianceMemberInfo &member : own_.memberList)
		if (member.uid == uid)
			return member;
	return {};
}

bool AllianceCtrl::hasApplied(int64_t aid) const
{
	return std::find(own_.applyAids.begin(), own_.applyAids.end(), aid) != own_.applyAids.end();
}

Value AllianceCtrl::getAllianceMemberListByAid(int64_t aid) const
{
	// Knows only lists that have already arrived; nothing is requested here, that is for
	// reqMemberList.
	auto known = members_.find(aid);
	return known == members_.end() ? Value() : known->second;
}

// --- what the server tells

void AllianceCtrl::onMessageRegister()
{
	push("allianceSync", [this](const Value &content) {
		take(content["own"]);
		if (!content["isKicked"].toBool())
			return;
		bool isBusy = isFighting() || gGameGuide->hasGuide();
		// take has just queued the removal as news. If he is free, the name is taken here and told
		// at once, and the queued news later finds it empty. If he is busy, the name stays for the
		// queue and tellRemoval below does nothing.
		std::string from = isBusy ? "" : takeRemoval();
		send("MESSAGE_ALLIANCE_KICKEDOUT"); // screens of the alliance close
		tellRemoval(from);
	});
	push("allianceWholeSync", [this](const Value &content) {
		members_[content["allianceInfo"]["aid"].toWhole()] = content["memberList"];
		send("MESSAGE_ALLIANCE_WHOLEINFO", {{"allianceInfo", content["allianceInfo"]}, {"memberList", content["memberList"]}});
	});
	push("allianceApplyNew", [this](const Value &content) {
		own_.applyNum = content["applyNum"].toInt();
		send("MESSAGE_ALLIANCE_ADDAPPLYLIST", {{"applyInfo", content["applyInfo"]}});
		send("MESSAGE_ALLIANCE_UPDATE_APPLYCOUNT");
	});
}

void AllianceCtrl::take(const Value &content, const std::function<void()> &before)
{
	// Swapped first, so that every handler called from here on sees the new alliance.
	Own was = std::exchange(own_, fromRecord<Own>(content));
	// The success of an action is announced ahead of the differences, and also when the new record
	// has no alliance, as after leaving.
	if (before)
		before();
	if (own_.applyNum != was.applyNum)
		send("MESSAGE_ALLIANCE_UPDATE_APPLYCOUNT");
	updateImpeachState();
	// The name is read when the news gets its turn, not now; if it has been told by then, the
	// entry just closes.
	if (!own_.removedFrom.empty()) // while he was away, or in a battle
		gUiDeque->addNews(*this, "removedFromAlliance",
						  [this](int id) { tellRemoval(takeRemoval(), [id] { gUiDeque->closeDeque(id); }); });
	if (!isJoinAlliance())
		return;
	if (own_.allianceInfo != was.allianceInfo)
		send("MESSAGE_ALLIANCE_DATA", {{"allianceInfo", toRecord(own_.allianceInfo)}});
	// In another alliance all members are different, so they are not compared one by one.
	if (own_.allianceInfo.aid != was.allianceInfo.aid)
		return;
	// Old positions are added and new ones subtracted, so whatever is not 0 has changed. A rise
	// from 2 to 3 leaves -1, a newcomer at 1 leaves -1, one who left from 1 leaves 1. This needs
	// positions other than 0.
	std::map<int64_t, int64_t> positions; // who has come, gone or risen
	for (const AllianceMemberInfo &member : was.memberList)
		positions[member.uid] += member.position;
	for (const AllianceMemberInfo &member : own_.memberList)
		positions[member.uid] -= member.position;
	for (auto [uid, difference] : positions)
		if (difference)
			send("MESSAGE_ALLIANCE_UPDATE_MEMBERDATA", {{"uid", uid}});
}

std::string AllianceCtrl::takeRemoval()
{
	if (!own_.removedFrom.empty())
		cancelPopup();
	// Emptied as it is handed over, so the removal is told once.
	return std::exchange(own_.removedFrom, "");
}

// closed must run on both paths: the news queue moves on only through it, so with no name it is
// called at once.
void AllianceCtrl::tellRemoval(const std::string &from, std::function<void()> closed)
{
	if (!from.empty())
		showCommonMsgTip(*this, {.msg = i18nt_rich_html("alliance_removed", Value::table({{"name", from}})),
								 .tipType = CommonDef::CommonTipType::Ok,
								 .closeHandler = std::move(closed)});
	else if (closed)
		closed();
}

void AllianceCtrl::updateImpeachState()
{
	// The old timer goes first, as this method runs after each sync and would otherwise leave
	// several of them running.
	ZadaDManagerRemoveTimer(*this, std::exchange(impeachTimer_, 0));
	// 0: the leader is not away; 1: he is, and one more for each patience that has run out. With
	// patiences of 100 and 300 and 150 seconds away, the state is 2 and the timer wakes this
	// method in 150 seconds; after 400 it is 3 and no timer is needed. The patiences must rise, as
	// the loop stops at the first one not yet reached.
	int state = own_.leaderOutTime ? 1 : 0;
	int64_t away = ctrl<TimeCtrl>().getServerTime() - own_.leaderOutTime;
	for (const Value &patience : allianceRead::getImpeach().items()) {
		if (!own_.leaderOutTime)
			break;
		if (away < patience.toWhole()) {
			impeachTimer_ = ZadaDCreateDelayTimer(*this, [this] { updateImpeachState(); }, double(patience.toWhole() - away));
			break;
		}
		state++;
	}
	if (std::exchange(impeachState_, state) != state)
		send("MESSAGE_ALLIANCE_IMPEACH_UPDATE");
}

void AllianceCtrl::resetData(bool backToLogin)
{
	if (backToLogin) // the next lord may speak another one
		filterLanguage_.clear();
	// Otherwise the timer would still fire on the emptied record.
	ZadaDManagerRemoveTimer(*this, std::exchange(impeachTimer_, 0));
	own_ = {};
	impeachState_ = 0;
	members_.clear();
}

// --- requests

void AllianceCtrl::act(const char *name, const Value &arguments, std::function<void()> before)
{
	// The callback is moved into the closure because it runs when the answer comes, long after
	// this call has returned.
	request(name, arguments, [this, before = std::move(before)](const Value &content) { take(content["own"], before); });
}

void AllianceCtrl::getInfo()
{
	request("allianceGetInfo", Value::table(), [this](const Value &content) {
		// Capturing by reference works here because take calls this before it returns.
		take(content["own"], [&] {
			send("MESSAGE_ALLIANCE_GETINFO", {{"isFirstJoin", content["isFirstJoin"]},
											  {"isPopup", content["isPopup"]},
											  {"reward", content["reward"].empty() ? Value() : content["reward"]}});
		});
	});
}

void AllianceCtrl::cancelPopup()
{
	request("allianceCancelPopup", Value::table());
}
void AllianceCtrl::reqReward()
{
	request("allianceFirstReward", Value::table());
}

void AllianceCtrl::create(const Value &record)
{
	act("allianceCreate", record, [] { send("MESSAGE_ALLIANCE_CREATE_SUCCEED"); });
}
void AllianceCtrl::changeInfo(const Value &fields)
{
	act("allianceChangeInfo", fields, [] { send("MESSAGE_ALLIANCE_CHANGE_SUCCEED"); });
}
void AllianceCtrl::join(int64_t aid)
{
	act("allianceJoin", Value::table({{"aid", aid}}), [aid] { send("MESSAGE_ALLIANCE_APPLYJOIN", {{"aid", aid}}); });
}
void AllianceCtrl::exit()
{
	// The boss controller listens to this message and forgets its boss.
	act("allianceExit", Value::table(), [] { send("MESSAGE_ALLIANCE_EXIT_SUCCEED"); });
}

void AllianceCtrl::fastJoinAlliance()
{
	// The answer is only passed on; own_ stays as it is until a record comes through take.
	request("allianceFastJoin", Value::table(), [](const Value &content) {
		send("MESSAGE_ALLIANCE_FASTJOIN", {{"allianceInfo", content["allianceInfo"]}, {"memberList", content["memberList"]}});
	});
}
void AllianceCtrl::getRecommendAlliance()
{
	request("allianceRecommend", Value::table({{"language", filterLanguage_}}),
			[](const Value &content) { send("MESSAGE_ALLIANCE_RECOMMEND", {{"allianceList", content["allianceList"]}}); });
}
void AllianceCtrl::searchAlliance(const std::string &text)
{
	request("allianceSearch", Value::table({{"text", text}}),
			[](const Value &content) { send("MESSAGE_ALLIANCE_SEARCHLIST", {{"allianceList", content["allianceList"]}}); });
}

void AllianceCtrl::reqMemberList(int64_t aid)
{
	request("allianceWholeInfo", Value::table({{"aid", aid}}), [this, aid](const Value &content) {
		// The list is remembered for any alliance, and for his own it also refreshes own_, so
		// getMemberInfo agrees with it.
		members_[aid] = content["memberList"];
		if (aid == getAllianceID())
			own_.memberList = fromRecord<AllianceMembers>(content["memberList"]);
		send("MESSAGE_ALLIANCE_MEMBERLIST", {{"aid", aid}, {"memberList", content["memberList"]}});
	});
}
void AllianceCtrl::reqAllianceWholeInfo(int64_t aid)
{
	// The same request as in reqMemberList, but nothing is remembered, and a failure is announced
	// with the aid so that the screen need not wait on.
	request(
		"allianceWholeInfo", Value::table({{"aid", aid}}),
		[](const Value &content) {
			send("MESSAGE_ALLIANCE_TARGETWHOLEINFO",
				 {{"allianceInfo", content["allianceInfo"]}, {"memberList", content["memberList"]}});
		},
		[aid](int) { send("MESSAGE_ALLIANCE_TARGET_UNKNOWN", {{"aid", aid}}); });
}

void AllianceCtrl::getApplyList()
{
	request("allianceApplyList", Value::table(),
			[](const Value &content) { send("MESSAGE_ALLIANCE_APPLYLIST", {{"applyList", content["applyList"]}}); });
}
void AllianceCtrl::agreeJoin(int64_t uid)
{
	// Not done through act, because a refusal also has to reach the screen, with the applicant and
	// the code.
	request(
		"allianceAgreeJoin", Value::table({{"uid", uid}}),
		[this, uid](const Value &content) {
			take(content["own"], [uid] { send("MESSAGE_ALLIANCE_AGREEAPPLYJOIN", {{"uid", uid}}); });
		},
		[uid](int code) { send("MESSAGE_ALLIANCE_AGREEAPPLYJOINERROR", {{"uid", uid}, {"code", code}}); });
}
void AllianceCtrl::refuseApply(int64_t uid)
{
	act("allianceRefuseApply", Value::table({{"uid", uid}}), [uid] { send("MESSAGE_ALLIANCE_REFUSEAPPLYJOIN", {{"uid", uid}}); });
}
void AllianceCtrl::setMemberPosition(int64_t uid, int position)
{
	// No message of its own: take compares the positions and reports this member as changed.
	act("allianceSetPosition", Value::table({{"uid", uid}, {"position", position}}), {});
}
void AllianceCtrl::kickOut(int64_t uid)
{
	act("allianceKickOut", Value::table({{"uid", uid}}), {});
}
void AllianceCtrl::reqAllianceImpeachHeader()
{
	act("allianceImpeach", Value::table(), [] { send("MESSAGE_ALLIANCE_IMPEACH"); });
}
void AllianceCtrl::reqAllianceRecruit(const std::string &channel, const std::string &cardTemplate, std::function<void()> done)
{
	request("allianceRecruit", Value::table({{"channel", channel}, {"template", cardTemplate}}),
			[done = std::move(done)](const Value &) {
				if (done)
					done();
			});
}

} // namespace game
