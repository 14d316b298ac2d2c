/*
 * Keeps the player's part in the group season: whether he has signed up, his group's members in
 * order of score, and the reports of their fights. The groupPKSync push replaces info_, from which
 * the hint and the main button work out whether there is something to do. reqGroupInfo() builds
 * the member list and reqGroupScore() then just refreshes the scores in it; both sort before they
 * send their message. Fights are passed on to competitionCtrl, which pays for them and starts
 * them.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/mainBtn.h"
#include "server/ActivityEnum.h"
#include "server/BattleEnum.h"

#include <algorithm>

namespace game {

const Controller<competitionGroupCtrl> competitionGroupCtrlEntry{"competitionGroupCtrl", Stage::EARLY};

// The season waits for the player: to sign up, to fight, or because somebody has attacked him.
const Hint group{gHintType::COMPETITION_GROUP,
				 [](const Value &) {
					 auto &data = ctrl<competitionGroupCtrl>();
					 Activity season = data.getSeason();
					 bool canSignUp = season.isOpen(gActivityGroupState::SIGNUP) && !data.getGroupIsRegister();
					 // Fighting takes both a sign-up and a challenge left. With none left the hint
					 // can still be on, through isBeChallenged() below.
					 bool canFight = season.isOpen(gActivityGroupState::FIGHT) && data.getGroupIsRegister() &&
									 data.getGroupChallengeNum() > 0;
					 if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::GROUPPK))
						 return 0;
					 return int(canSignUp || canFight || (season.isOpen(gActivityGroupState::FIGHT) && data.isBeChallenged()));
				 },
				 {"MESSAGE_ACTIVITY_GROUP_SYNC", "MESSAGE_COMPETITION_GROUP_REGISTER", "MESSAGE_COMPETITION_CHALLENGE_NUM",
				  "MESSAGE_COMPETITION_GROUP_INFO", "MESSAGE_SYSTEM_UNLOCK"}};

// Who hasn't signed up has nothing to do there until he can again.
const MainBtnWay button{SystemDef::SystemID::GROUPPK, {.isOver = [] { return !ctrl<competitionGroupCtrl>().canEnter(); }}};

bool competitionGroupCtrl::isKnown() const
{
	// The two come separately, so both have to be there before anything can be said about the
	// season.
	return info_ && !ctrl<ActivityCenterCtrl>().getActivityList().empty();
}

// Signing up is open to everybody; while the season prepares or fights, just those who have signed
// up get in.
bool competitionGroupCtrl::canEnter() const
{
	Activity season = getSeason();
	return season.isOpen(gActivityGroupState::SIGNUP) ||
		   (getGroupIsRegister() && (season.isOpen(gActivityGroupState::PREPARE) || season.isOpen(gActivityGroupState::FIGHT)));
}

void competitionGroupCtrl::onMessageRegister()
{
	// canEnter() depends on the season and on the sign-up, so a change of either has to make the
	// main button be looked at again.
	for (const char *changed : {"MESSAGE_ACTIVITY_GROUP_SYNC", "MESSAGE_COMPETITION_GROUP_REGISTER"})
		listen(changed, [](const Value &) { send("MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE"); });
	ActivityBaseCtrl::onMessageRegister();
	push("groupPKSync", [this](const Value &content) {
		// Has to be read before info_ is replaced. onInitActivityInfo() stays silent while info_
		// is missing, and the first sync makes up for that message here; later syncs don't repeat
		// it.
		bool isFirst = !info_;
		info_ = content;
		if (isFirst)
			send("MESSAGE_ACTIVITY_GROUP_SYNC");
		send("MESSAGE_COMPETITION_GROUP_REGISTER");
		send("MESSAGE_COMPETITION_CHALLENGE_NUM");
		if (content["isChallenged"].toBool()) {
			reqGroupScore(); // he and the other one stand elsewhere now
			send("MESSAGE_COMPETITION_BE_CHALLENGED");
		}
	});
}

bool competitionGroupCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::GROUP_PK;
}
Activity competitionGroupCtrl::getSeason() const
{
	return getActivityByType(ActivityTypeEnum::GROUP_PK);
}
// At a login the season comes first, and whether the player takes part in it a little later: then it is told.
void competitionGroupCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	if (info_)
		send("MESSAGE_ACTIVITY_GROUP_SYNC");
}

void competitionGroupCtrl::onActivityChange(const Activity &activity, std::string_view)
{
	// Until reqGroupInfo() fills the list again, getMyPlace() and getMyGroupScore() give 0.
	members_.clear(); // other groups, or none
	send("MESSAGE_ACTIVITY_GROUP_SYNC");
	if (activity.isOpen(gActivityGroupState::SIGNUP))
		send("MESSAGE_COMPETITION_GOURP_ATIVITY_OPEN");
}

Value competitionGroupCtrl::getSkillFieldCfg(int fieldID)
{
	// A field may name several skills, of which the first is looked up; one without any gives
	// nothing.
	Value skills = gConfig->getServerConfig("field_state", fieldID, true)["startSkill"];
	return skills.empty() ? Value() : gConfig->getServerConfig("skill_field", skills.at(1), true);
}
Value competitionGroupCtrl::getSkillFieldCfg() const
{
	// A fieldID of 0 or none at all means no battlefield, and the tables aren't asked.
	return info_["fieldID"].toInt() ? getSkillFieldCfg(info_["fieldID"].toInt()) : Value();
}

void competitionGroupCtrl::showSeason()
{
	// The reward stays in info_ until the server has confirmed it, so isTelling_ is what keeps a
	// second call from showing it meanwhile.
	if (isTelling_ || info_["seasonReward"].empty())
		return;
	gUIMgr->showOneByOne("CompetitionGroupRewardView", UIType::Box, true, info_["seasonReward"]);
	isTelling_ = true;
	auto told = [this] { isTelling_ = false; };
	// Just a confirmed reward is removed. After a failure it remains, and the next showSeason()
	// shows it and tells the server again.
	auto seen = [this, told](const Value &) {
		told();
		info_.set("seasonReward", {});
	};
	request("groupPKSeasonSeen", Value::table(), seen, [told](int) { told(); });
}

// --- the group

void competitionGroupCtrl::reqSignUpGroupPK()
{
	// The answer itself changes nothing here: getGroupIsRegister() reads what groupPKSync has
	// brought.
	request("groupPKSignUp", Value::table(), [](const Value &) { send("MESSAGE_COMPETITION_GROUP_REGISTER"); });
}

void competitionGroupCtrl::reqGroupInfo(bool isSeen)
{
	request("groupPKInfo", Value::table({{"isSeen", isSeen}}), [this, isSeen](const Value &content) {
		members_.clear();
		// Without a sync nothing is written, because info_ being there is what isKnown() and the
		// first groupPKSync go by.
		if (info_ && isSeen)
			info_.set("isChallenged", false);
		for (const Value &record : content["members"].items()) {
			Member member{.uid = record["uid"].toWhole(),
						  .nickname = record["nickname"].toText(),
						  .sex = record["sex"].toInt(),
						  .playerLev = record["playerLev"].toInt(),
						  .score = record["score"].toInt(),
						  .scoreChangeTime = record["scoreChangeTime"].toWhole(),
						  .isRobot = record["isRobot"].toBool(),
						  .record = record};
			member.defensePower = HeroPartyCtrl::getTeamPower(record["defenseParty"]);
			// The list of fights names opponents by uid. A member who isn't in it keeps isWin
			// false.
			for (const Value &fought : content["list"].items())
				if (fought["uid"] == member.uid)
					member.isWin = fought["isWin"].toBool();
			members_.push_back(std::move(member));
		}
		// Places are positions in this list, so it has to be in order before listeners ask for
		// getMyPlace().
		sortMembers();
		send("MESSAGE_COMPETITION_GROUP_INFO");
	});
}

void competitionGroupCtrl::reqGroupScore()
{
	request("groupPKScore", Value::table(), [this](const Value &content) {
		// Changes only members already loaded; a score for anybody else is passed over, and before
		// reqGroupInfo() there is nobody to change.
		for (const Value &score : content["scores"].items())
			for (Member &member : members_)
				if (score["uid"] == member.uid) {
					member.score = score["score"].toInt();
					member.scoreChangeTime = score["scoreChangeTime"].toWhole();
				}
		sortMembers();
		send("MESSAGE_COMPETITION_GROUP_SCORE");
	});
}

// Equal scores: who had his first, then people before robots.
void competitionGroupCtrl::sortMembers()
{
	// Negated values sort the highest first, and false comes before true. Scores 50 since 100, 50
	// since 90 and 60 since 200 end up as 60, then 50 since 90, then 50 since 100. The uid comes
	// last so that members alike in all else still have a fixed order.
	auto order = [](const Member &one) { return std::tuple(-one.score, one.scoreChangeTime, one.isRobot, -one.uid); };
	std::sort(members_.begin(), members_.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
}

// Relies on the order that sortMembers() has made: the player at position 2 is in place 3. 0 means
// that he isn't in the list, or that it is empty.
int competitionGroupCtrl::getMyPlace() const
{
	int64_t self = Value(ctrl<PlayerBaseCtr>().getPlayerID()).toWhole();
	auto own = std::find_if(members_.begin(), members_.end(), [&](auto &one) { return one.uid == self; });
	return own == members_.end() ? 0 : int(own - members_.begin()) + 1;
}

int competitionGroupCtrl::getMyGroupScore() const
{
	int place = getMyPlace();
	// Places count from 1 and the list from 0; place 0 has to be caught first, as it would reach
	// outside the list.
	return place ? members_[size_t(place) - 1].score : 0;
}

void competitionGroupCtrl::reqGroupReport()
{
	request("groupPKReport", Value::table(), [this](const Value &content) {
		reports_ = Value::table();
		for (const char *list : {"attack", "defense"}) // without a fight an answer may lack it
			reports_.set(list, content[list] ? content[list] : Value::list());
		send("MESSAGE_COMPETITION_GROUP_REPORT");
	});
}

void competitionGroupCtrl::startFight(int64_t uid, competitionCtrl::Told told)
{
	// Shares the ladder's chosen party and its fight_ question, so a start here makes a ladder
	// start that is still unanswered void, and the other way round.
	ctrl<competitionCtrl>().startFight(std::move(told), BattleTypeEnum::GROUP_PK, "groupPKFight", Value::table({{"uid", uid}}));
}

void competitionGroupCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	// With info_ gone the next groupPKSync counts as the first again and announces the season.
	// isTelling_ isn't touched; the answer or failure of its request clears it.
	info_ = reports_ = {};
	members_.clear();
}

} // namespace game
