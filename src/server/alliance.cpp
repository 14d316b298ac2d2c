/*
 * Answers a player's requests about alliances and offers the steps behind them, such as joining,
 * leaving, appointing and telling, which work for generated lords as well. A request checks rights
 * and limits, calls such a step and in most cases answers with ownRecord(), the whole picture of
 * the player's own alliance. The steps change the world, post a notice in the alliance's channel
 * and push the new picture to members who are online. What belongs to the player himself is kept
 * as Membership in his state "alliance".
 */
#include "server/alliance.h"

#include "engine/files/Json.h"
#include "engine/files/Table.h"
#include "engine/files/TypedText.h"
#include "server/AllianceEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/allianceDuel.h"
#include "server/chat.h"
#include "server/rank.h"

#include <algorithm>

// Alliances: who is in them, who leads them, who may come. What their generated members do stands in allianceLife.cpp, their
// gifts in allianceGifts.cpp.
namespace server {

// Not only at the exact number: when the limit is lowered below the present size, the alliance
// counts as full too.
bool isFull(World &world, const Alliance &alliance)
{
	return static_cast<int64_t>(alliance.members.size()) >= allianceRules(world)["memberLimit"].toWhole();
}

namespace {

constexpr size_t recommended = 20;
constexpr int64_t onlineSeconds = 1800; // a generated lord stays that long when he comes

// A player's own part in it.
struct Membership {
	// 0 while he is in none. For a member without a join time ownRecord() shows the lord's
	// createTime instead.
	int64_t joinTime = 0;
	// Leaving doesn't reset it, so a second alliance brings no further first reward.
	bool hasBeen = false;    // in any alliance, ever
	bool isPopup = false;    // the welcome is still to be shown
	bool hasReward = false;  // for the first one that he joined
	std::string removedFrom; // the name of the one that sent him away, until he has been told
	FIELDS(joinTime, hasBeen, isPopup, hasReward, removedFrom)
};
Membership membershipOf(Player &player)
{
	return engine::fromRecord<Membership>(std::as_const(player).state("alliance"));
}
void keep(Player &player, const Membership &membership)
{
	engine::writeRecord(player.state("alliance"), membership);
}

// A player is here as long as isOnline() says so, a generated lord by the clock: one who came at
// 1000 is here until 2799 and gone at 2800. An unknown uid isn't here.
bool isHere(const World &world, int64_t uid)
{
	if (const Player *player = world.player(uid))
		return player->isOnline();
	const Lord *lord = world.lord(uid);
	return lord && world.now() < lord->loginTime + onlineSeconds;
}

// --- records, as the protocol has them

Value memberRecord(World &world, const Lord &lord)
{
	// The lord's Dress gives the first fields, and the others are added to the same record. The
	// position is 0 for somebody who is in no alliance, such as an applicant.
	Value record = engine::toRecord(static_cast<const Dress &>(lord));
	const Alliance *alliance = world.alliance(lord.allianceID);
	record.set("uid", lord.uid);
	record.set("nickname", lord.nickname);
	record.set("playerLev", lord.playerLev);
	record.set("trophyNum", lord.trophyNum);
	record.set("position", alliance ? alliance->position(lord.uid) : 0);
	record.set("isOnline", isHere(world, lord.uid));
	record.set("endOnlineTime", lastSeen(world, lord.uid));
	return record;
}

Value memberList(World &world, const Alliance &alliance)
{
	Value members = Value::list();
	for (int64_t uid : alliance.members)
		if (const Lord *lord = world.lord(uid))
			members.push(memberRecord(world, *lord));
	return members;
}

// The announcement is for members: without isOwn its field stays empty. alliancePoint is added up
// anew for each record from the power of all members that the world knows as lords.
Value infoRecord(World &world, const Alliance &alliance, bool isOwn = false)
{
	const Lord *leader = world.lord(alliance.leader());
	int64_t power = 0;
	for (int64_t uid : alliance.members)
		if (const Lord *lord = world.lord(uid))
			power += powerOf(world, *lord);
	return Value::table({{"aid", alliance.aid},
						 {"allianceName", alliance.allianceName},
						 {"headerName", leader ? leader->nickname : ""},
						 {"memberNum", alliance.members.size()},
						 {"maxMemberNum", allianceRules(world)["memberLimit"]},
						 {"alliancePoint", power},
						 {"trophyLimit", alliance.trophyLimit},
						 {"isVerify", alliance.isVerify},
						 {"flagID", alliance.flagID},
						 {"patternID", alliance.patternID},
						 {"describe", alliance.describe},
						 {"language", alliance.language},
						 {"announcement", isOwn ? Value(alliance.announcement) : Value()}});
}

// Tries each number from APPROVE_LEADER to PUBLISH_RECRUIT; a permission outside this range
// wouldn't be told to the client. No target is named, so the list says which rights he has and not
// on whom he may use them.
Value permissionsOf(const Alliance &alliance, int64_t uid)
{
	Value all = Value::list();
	for (int what = PermissionEnum::APPROVE_LEADER; what <= PermissionEnum::PUBLISH_RECRUIT; what++)
		if (mayDo(alliance, uid, PermissionEnum::Number(what)))
			all.push(what);
	return all;
}

// An applicant whom the world doesn't know still gets a record, with just his uid and the time.
Value applyRecord(World &world, const Alliance::Apply &apply)
{
	const Lord *lord = world.lord(apply.uid);
	Value record = lord ? memberRecord(world, *lord) : Value::table({{"uid", apply.uid}});
	record.set("applyTime", apply.applyTime);
	return record;
}

// What a player knows of his alliance, or that he has none.
Value ownRecord(Player &player)
{
	World &world = player.world();
	// Applications are kept with the alliances and not with the player, so all alliances are
	// searched for his uid.
	Value applied = Value::list();
	for (const Alliance *one : world.alliances())
		if (std::any_of(one->applies.begin(), one->applies.end(), [&](auto &apply) { return apply.uid == player.uid(); }))
			applied.push(one->aid);
	const Alliance *alliance = world.alliance(player.lord().allianceID);
	if (!alliance)
		return Value::table({{"applyAids", applied}, {"removedFrom", membershipOf(player).removedFrom}});
	int64_t joined = membershipOf(player).joinTime;
	// Two of these depend on more than the alliance: leaderOutTime is 0 while the leader is here,
	// and applyNum is 0 for a member who may not see applications, however many are waiting.
	return Value::table(
		{{"allianceInfo", infoRecord(world, *alliance, true)},
		 {"memberList", memberList(world, *alliance)},
		 {"position", alliance->position(player.uid())},
		 {"permissions", permissionsOf(*alliance, player.uid())},
		 {"channelID", allianceChannel(alliance->aid)},
		 {"joinTime", joined ? joined : player.lord().createTime},
		 {"leaderOutTime", isHere(world, alliance->leader()) ? 0 : lastSeen(world, alliance->leader())},
		 {"applyAids", applied},
		 {"applyNum", mayDo(*alliance, player.uid(), PermissionEnum::SEE_ALLIANCE_APPLY) ? alliance->applies.size() : 0}});
}

// Puts the present picture beside whatever else the answer holds. It has to come after the change,
// for ownRecord() reads the world as it stands.
Answer own(Player &player, Value more = Value::table())
{
	more.set("own", ownRecord(player));
	return more;
}

// --- joining

void forget(World &world, int64_t uid, int64_t aid) // what he has applied for, as he joins that one, which is told of it later
{
	for (const Alliance *one : world.alliances())
		if (std::any_of(one->applies.begin(), one->applies.end(), [&](auto &apply) { return apply.uid == uid; })) {
			// The list gives const pointers, so the alliance is fetched once more to be changed.
			// The others are told at once that the application is gone; aid is left out, because
			// joinAlliance() tells it when he is a member.
			std::erase_if(world.alliance(one->aid)->applies, [&](auto &apply) { return apply.uid == uid; });
			if (one->aid != aid)
				tellAlliance(world, one->aid);
		}
}

Answer allianceGetInfo(Player &player, const Value &)
{
	Membership own = membershipOf(player);
	// Qualified, because the local own hides the function of that name. The reward is shown as
	// long as it waits to be fetched.
	return server::own(
		player, Value::table({{"isFirstJoin", !own.hasBeen},
							  {"isPopup", own.isPopup},
							  {"reward", own.hasReward ? engine::toRecord(costs(allianceRules(player.world())["firstReward"]))
													   : Value()}}));
}

Answer allianceCancelPopup(Player &player, const Value &)
{
	Membership own = membershipOf(player);
	own.isPopup = false;
	// One request settles both messages, the welcome and the word that he was sent away.
	own.removedFrom.clear();
	keep(player, own);
	return {};
}

Answer allianceFirstReward(Player &player, const Value &)
{
	Membership own = membershipOf(player);
	if (std::exchange(own.hasReward, false)) { // a second time it has been given already
		// Kept before giving, so the reward is already marked as taken when give() runs.
		keep(player, own);
		player.give(costs(allianceRules(player.world())["firstReward"]));
	}
	return {};
}

// Fields that somebody wants changed, in place. "": all of them are fine; else the refusal.
std::string change(World &world, Alliance &alliance, const Value &fields)
{
	// Writes into the alliance as it goes and may stop halfway: a good name stays in it even when
	// the description is refused. So callers pass a fresh alliance or a copy, and drop it on a
	// refusal.
	const Value &rules = allianceRules(world);
	auto limit = [&](const char *name) { return static_cast<size_t>(rules[name].toWhole()); };
	// A field that wasn't sent passes and leaves its text alone. One that typedText() doesn't
	// accept gives false, and the old text stays.
	auto take = [&](const char *name, std::string &into, size_t least, size_t most) {
		if (!fields[name])
			return true;
		auto text = typedText(fields[name], least, most);
		into = text.value_or(into);
		return text.has_value();
	};
	// Remembered so that somebody who sends his present name along with other changes isn't
	// compared with the other alliances again.
	std::string before = alliance.allianceName;
	if (!take("allianceName", alliance.allianceName, limit("nameLowerLimit"), limit("nameLimit")) ||
		!take("describe", alliance.describe, 0, limit("descLimit")) ||
		!take("announcement", alliance.announcement, 0, limit("noticeLimit")))
		return "WRONG_PARAMETER";
	for (const Alliance *other : world.alliances())
		if (other->aid != alliance.aid && alliance.allianceName != before &&
			engine::isSameName(other->allianceName, alliance.allianceName))
			return "ALLIANCE_NAME_TAKEN";
	// From here on the present value is the fallback, so what wasn't sent stays as it is.
	alliance.flagID = fields["flagID"].toInt(alliance.flagID);
	alliance.patternID = fields["patternID"].toInt(alliance.patternID);
	alliance.trophyLimit = fields["trophyLimit"].toInt(alliance.trophyLimit);
	alliance.isVerify = fields["isVerify"].toBool(alliance.isVerify);
	alliance.language = fields["language"].toText(alliance.language);
	// A language that wasn't sent isn't tested; one that was must stand in a row of
	// alliance_language.
	bool speaks = !fields["language"]; // one of those that lists are filtered by
	for (auto [id, row] : world.table("alliance_language").entries())
		speaks |= row["language"] == alliance.language;
	// Looks at the outcome and not at the request, so a flag, pattern or trophy limit kept from
	// before has to be valid too. For a new alliance this tests the defaults.
	bool isKnown = speaks && world.table("alliance_flag")[alliance.flagID] &&
				   world.table("alliance_pattern")[alliance.patternID] && alliance.trophyLimit >= 0 &&
				   alliance.trophyLimit <= rules["trophyLimit"].toInt();
	return isKnown ? "" : "WRONG_PARAMETER";
}

Answer allianceCreate(Player &player, const Value &asked)
{
	World &world = player.world();
	if (player.lord().allianceID)
		return Answer::refused("ALLIANCE_HAS_ONE");
	Alliance fresh{.language = player.lord().language};
	// A new alliance needs a name, while change() lets a missing one pass.
	std::string problem = asked["allianceName"] ? change(world, fresh, asked) : "WRONG_PARAMETER";
	if (!problem.empty())
		return Answer::refused(problem);
	// Paid after the other checks, so a name that is taken or a wrong field costs nothing. No
	// refusal follows once he has paid.
	if (!player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, allianceRules(world)["consumeResCount"].toWhole()}}))
		return Answer::refused("NOT_ENOUGH");
	// found() gives the aid that he joins. joinAlliance() then sees a single member and posts the
	// notice of a founding, not of a joining.
	joinAlliance(world, player.uid(), world.found(fresh).aid);
	return own(player);
}

// A field of the request, and the notice that tells the alliance of its change.
struct Change {
	const char *field;
	AllianceNoticeOpEnum::Number notice;
};
// The names must be those in the alliance's record, as both records are searched by them. Flag and
// pattern share one notice, so changing both still counts as one kind of change.
constexpr Change changes[] = {{"allianceName", AllianceNoticeOpEnum::CHANGE_ALLIANCE_NAME},
							  {"flagID", AllianceNoticeOpEnum::CHANGE_ICON},
							  {"patternID", AllianceNoticeOpEnum::CHANGE_ICON},
							  {"describe", AllianceNoticeOpEnum::CHANGE_DESC},
							  {"announcement", AllianceNoticeOpEnum::CHANGE_NOTICE},
							  {"isVerify", AllianceNoticeOpEnum::CHANGE_VERIFY},
							  {"trophyLimit", AllianceNoticeOpEnum::CHANGE_TROPHY_LIMIT},
							  {"language", AllianceNoticeOpEnum::CHANGE_LANGUAGE}};

Answer allianceChangeInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	Alliance *alliance = world.alliance(player.lord().allianceID);
	if (!alliance || !mayDo(*alliance, player.uid(), PermissionEnum::SET_ALLIANCE_INFO))
		return Answer::refused("ALLIANCE_NO_RIGHT");
	Alliance changed = *alliance; // a refused one stays as it is
	if (std::string problem = change(world, changed, asked); !problem.empty())
		return Answer::refused(problem);
	std::set<int> notices;
	// Both records are made before the move below, which puts the new values into the alliance. A
	// field sent with its old value causes no notice.
	const Value before = engine::toRecord(*alliance), now = engine::toRecord(changed);
	for (const Change &one : changes)
		if (asked.has(one.field) && before[one.field] != now[one.field])
			notices.insert(one.notice);
	*alliance = std::move(changed);
	// One kind of change has its own notice, several get the general one: flag with pattern gives
	// CHANGE_ICON, name with describe gives CHANGE_ALLIANCE_INFO. When nothing has changed,
	// nothing is posted.
	int notice = notices.size() == 1 ? *notices.begin() : int(AllianceNoticeOpEnum::CHANGE_ALLIANCE_INFO);
	if (!notices.empty())
		allianceNotice(world, alliance->aid, AllianceNoticeOpEnum::Number(notice),
					   Value::table({{"name", player.lord().nickname},
									 {"isVerify", alliance->isVerify},
									 {"trophyLimit", alliance->trophyLimit},
									 {"language", alliance->language},
									 {"allianceName", alliance->allianceName}}));
	tellAlliance(world, alliance->aid, player.uid());
	return own(player);
}

Answer allianceJoin(Player &player, const Value &asked)
{
	World &world = player.world();
	const Alliance *alliance = world.alliance(asked["aid"].toWhole());
	if (player.lord().allianceID)
		return Answer::refused("ALLIANCE_HAS_ONE");
	if (!alliance)
		return Answer::refused("ALLIANCE_GONE");
	if (player.lord().trophyNum < alliance->trophyLimit)
		return Answer::refused("ALLIANCE_TROPHIES");
	if (isFull(world, *alliance))
		return Answer::refused("ALLIANCE_FULL");
	// Where members are approved he only applies and is still in no alliance afterwards; the
	// answer shows this one in applyAids.
	if (alliance->isVerify)
		applyToAlliance(world, player.uid(), alliance->aid);
	else
		joinAlliance(world, player.uid(), alliance->aid);
	return own(player);
}

// --- finding one

bool isOpenTo(World &world, const Alliance &alliance, const Lord &lord)
{
	return alliance.aid != lord.allianceID && lord.trophyNum >= alliance.trophyLimit && !isFull(world, alliance);
}

Answer allianceFastJoin(Player &player, const Value &) // the one to look at, not yet joined
{
	World &world = player.world();
	const Alliance *best = nullptr;
	// Considers alliances that take people without approval. The largest wins, and of two equal
	// ones the first stays, because the comparison is strict.
	for (const Alliance *one : world.alliances())
		if (!one->isVerify && isOpenTo(world, *one, player.lord()) && (!best || one->members.size() > best->members.size()))
			best = one;
	if (!best)
		return Value::table();
	return Value::table({{"allianceInfo", infoRecord(world, *best)}, {"memberList", memberList(world, *best)}});
}

template <class Fits> Answer listOf(Player &player, Fits fits)
{
	World &world = player.world();
	std::vector<const Alliance *> found = world.alliances();
	// His own alliance is left out whatever fits says. Those that he can't join stay in the list,
	// further down.
	std::erase_if(found, [&](const Alliance *one) { return one->aid == player.lord().allianceID || !fits(*one); });
	std::stable_sort(found.begin(), found.end(), [&](auto *a, auto *b) { // those that he can join come first
		bool first = isOpenTo(world, *a, player.lord()), second = isOpenTo(world, *b, player.lord());
		return first != second ? first : a->members.size() > b->members.size();
	});
	Value list = Value::list();
	// Cut to 20 after the sorting, so an alliance that he can join isn't lost behind one that he
	// can't. The costly infoRecord() is made just for those shown.
	for (const Alliance *one : found)
		if (list.size() < recommended)
			list.push(infoRecord(world, *one));
	return Value::table({{"allianceList", list}});
}

Answer allianceRecommend(Player &player, const Value &asked)
{
	// Without a language alliances of all languages are listed.
	std::string language = asked["language"].toText();
	return listOf(player, [&](const Alliance &one) { return language.empty() || one.language == language; });
}

Answer allianceSearch(Player &player, const Value &asked)
{
	std::string text = asked["text"].toText();
	return listOf(player, [&](const Alliance &one) { return engine::isWithin(text, one.allianceName); });
}

Answer allianceWholeInfo(Player &player, const Value &asked)
{
	World &world = player.world();
	const Alliance *alliance = world.alliance(asked["aid"].toWhole());
	if (!alliance)
		return Answer::refused("ALLIANCE_GONE");
	return Value::table({{"allianceInfo", infoRecord(world, *alliance)}, {"memberList", memberList(world, *alliance)}});
}

// --- leading one

// The player's alliance when he has the right; null: he hasn't.
Alliance *ledBy(Player &player, PermissionEnum::Number what, int64_t target = 0)
{
	// Without a target it is enough to have the right at all; with one the right must also reach
	// that member's position.
	Alliance *alliance = player.world().alliance(player.lord().allianceID);
	return alliance && mayDo(*alliance, player.uid(), what, target) ? alliance : nullptr;
}

// Somebody else was faster, or he left by himself; of others the player learns nothing.
bool isGone(Player &player, PermissionEnum::Number what, int64_t target)
{
	// Asked without the target, since somebody who is gone has no position that the right could
	// reach. A player without the right gets false here and then the usual refusal.
	const Alliance *alliance = ledBy(player, what);
	return alliance && target && !alliance->position(target);
}

Answer allianceApplyList(Player &player, const Value &)
{
	const Alliance *alliance = ledBy(player, PermissionEnum::SEE_ALLIANCE_APPLY);
	if (!alliance)
		return Answer::refused("ALLIANCE_NO_RIGHT");
	Value list = Value::list();
	for (const Alliance::Apply &apply : alliance->applies)
		list.push(applyRecord(player.world(), apply));
	return Value::table({{"applyList", list}});
}

Answer allianceAgreeJoin(Player &player, const Value &asked)
{
	World &world = player.world();
	int64_t uid = asked["uid"].toWhole();
	const Alliance *alliance = ledBy(player, PermissionEnum::SEE_ALLIANCE_APPLY);
	const Lord *lord = world.lord(uid);
	if (!alliance)
		return Answer::refused("ALLIANCE_NO_RIGHT");
	// Comes before the look at the applications, because joining removes them: somebody whom
	// another officer has just let in would otherwise seem to have an expired one.
	if (lord && lord->allianceID)
		return Answer::refused(lord->allianceID == alliance->aid ? "ALLIANCE_ALREADY_APPROVED" : "ALLIANCE_JOINED_OTHER");
	if (!lord || std::none_of(alliance->applies.begin(), alliance->applies.end(), [&](auto &apply) { return apply.uid == uid; }))
		return Answer::refused("ALLIANCE_APPLY_EXPIRED");
	if (isFull(world, *alliance))
		return Answer::refused("ALLIANCE_FULL");
	joinAlliance(world, uid, alliance->aid);
	return own(player);
}

Answer allianceRefuseApply(Player &player, const Value &asked)
{
	Alliance *alliance = ledBy(player, PermissionEnum::SEE_ALLIANCE_APPLY);
	if (!alliance)
		return Answer::refused("ALLIANCE_NO_RIGHT");
	int64_t uid = asked["uid"].toWhole();
	// An application that is gone already is no error, as the outcome is the one wanted.
	std::erase_if(alliance->applies, [&](auto &apply) { return apply.uid == uid; });
	tellAlliance(player.world(), alliance->aid, player.uid());
	// The refused player learns it from his own record, where the alliance no longer stands in
	// applyAids.
	if (Player *refused = player.world().player(uid))
		refused->push("allianceSync", Value::table({{"own", ownRecord(*refused)}}));
	return own(player);
}

Answer allianceSetPosition(Player &player, const Value &asked)
{
	// The right that is needed to give each position. A position that isn't listed finds no right
	// and is refused.
	static const std::map<int, PermissionEnum::Number> needed = {
		{AlliancePositionEnum::LEADER, PermissionEnum::APPROVE_LEADER},
		{AlliancePositionEnum::DEPUTY_LEADER, PermissionEnum::APPROVE_DEPUTY_LEADER},
		{AlliancePositionEnum::ELITE, PermissionEnum::APPROVE_ELITE},
		{AlliancePositionEnum::ORDINARY, PermissionEnum::APPROVE_ORDINARY}};
	int64_t uid = asked["uid"].toWhole();
	auto right = needed.find(asked["position"].toInt());
	// The target goes along, so the right to give the new position must also reach the one that
	// the member holds now. Nobody can appoint himself, as mayDo() refuses a player as his own
	// target.
	Alliance *alliance = right == needed.end() || !uid ? nullptr : ledBy(player, right->second, uid);
	if (!alliance)
		return Answer::refused(right != needed.end() && isGone(player, right->second, uid) ? "ALLIANCE_MEMBER_GONE"
																						   : "ALLIANCE_NO_RIGHT");
	appoint(player.world(), alliance->aid, uid, right->first);
	return own(player);
}

Answer allianceKickOut(Player &player, const Value &asked)
{
	int64_t uid = asked["uid"].toWhole();
	// When he is out already, the wish is fulfilled, so the answer is the present picture and not
	// a refusal.
	if (isGone(player, PermissionEnum::KICKOUT_ALLIANCE_PERSON, uid))
		return own(player);
	if (!ledBy(player, PermissionEnum::KICKOUT_ALLIANCE_PERSON, uid))
		return Answer::refused("ALLIANCE_NO_RIGHT");
	leaveAlliance(player.world(), uid, AllianceNoticeOpEnum::KICKOUT_ALLIANCE);
	return own(player);
}

Answer allianceExit(Player &player, const Value &)
{
	if (!player.lord().allianceID)
		return own(player); // he has been shown out meanwhile
	leaveAlliance(player.world(), player.uid());
	return own(player);
}

// A leader who has been away too long gives way to whoever stands next to him.
Answer allianceImpeach(Player &player, const Value &)
{
	World &world = player.world();
	// No permission is needed: any member may try, and deposeLeader() decides by the leader's
	// absence.
	const Alliance *alliance = world.alliance(player.lord().allianceID);
	if (!alliance || !deposeLeader(world, alliance->aid))
		return Answer::refused("ALLIANCE_LEADER_STAYS");
	return own(player);
}

// An invitation that all who speak the player's language can read.
Answer allianceRecruit(Player &player, const Value &)
{
	World &world = player.world();
	const Alliance *alliance = ledBy(player, PermissionEnum::PUBLISH_RECRUIT);
	if (!alliance)
		return Answer::refused("ALLIANCE_NO_RIGHT");
	if (isFull(world, *alliance)) // nobody could follow it
		return Answer::refused("ALLIANCE_FULL");
	// Holds the time of the last invitation for each alliance, whoever sent it. With a pause of
	// 3600, one sent at 10000 lets the next one out at 13600.
	Value state = world.state("allianceRecruit");
	int64_t pause = allianceRules(world)["recruitPause"].toWhole();
	if (world.now() < state[Value(alliance->aid)].toWhole() + pause)
		return Answer::refused("ALLIANCE_RECRUIT_SOON");
	state.set(Value(alliance->aid), world.now());
	Value info = infoRecord(world, *alliance);
	// Sent as encoded text, so the member count and the points on the card are those of this
	// moment.
	Value card = Value::table({{"imType", ImNoticeEnum::Alliance_Notice},
							   {"opType", AllianceNoticeOpEnum::ALLIANCE_RECRUIT},
							   {"bizType", "200"},
							   {"displayContent", "811046"},
							   {"buttonText", "811047"},
							   {"aid", alliance->aid},
							   {"allianceName", alliance->allianceName},
							   {"bizInfo", Value::table({{"allianceName", alliance->allianceName},
														 {"headerName", info["headerName"]},
														 {"memberCount", info["memberNum"]},
														 {"memberLimit", info["maxMemberNum"]},
														 {"point", info["alliancePoint"]},
														 {"patternID", alliance->patternID},
														 {"flagID", alliance->flagID}})}});
	say(world, "lang-" + player.lord().language, player.uid(), engine::Json::encode(card), true);
	return {};
}

void load(Player &player) // the others see that a leader is back
{
	World &world = player.world();
	if (const Alliance *alliance = world.alliance(player.lord().allianceID); alliance && alliance->leader() == player.uid())
		tellAlliance(world, alliance->aid, player.uid());
}

// The last entry drops the time of the last invitation when an alliance is dissolved, so the state
// doesn't fill up with alliances that are gone.
const Register alliance{{.name = "alliance",
						 .requests = {{"allianceGetInfo", allianceGetInfo},
									  {"allianceCancelPopup", allianceCancelPopup},
									  {"allianceFirstReward", allianceFirstReward},
									  {"allianceCreate", allianceCreate},
									  {"allianceChangeInfo", allianceChangeInfo},
									  {"allianceJoin", allianceJoin},
									  {"allianceFastJoin", allianceFastJoin},
									  {"allianceRecommend", allianceRecommend},
									  {"allianceSearch", allianceSearch},
									  {"allianceWholeInfo", allianceWholeInfo},
									  {"allianceApplyList", allianceApplyList},
									  {"allianceAgreeJoin", allianceAgreeJoin},
									  {"allianceRefuseApply", allianceRefuseApply},
									  {"allianceSetPosition", allianceSetPosition},
									  {"allianceKickOut", allianceKickOut},
									  {"allianceExit", allianceExit},
									  {"allianceImpeach", allianceImpeach},
									  {"allianceRecruit", allianceRecruit}},
						 .load = load,
						 .dissolved = [](World &world, int64_t aid) { world.state("allianceRecruit").remove(aid); }}};

} // namespace

const Value &allianceRules(World &world)
{
	return world.table("alliance_variable")[1];
}

// A right in the table is a pair, and at() counts from 1: first the permission, then the positions
// it may be used on. With [p, [2, 3]] a member has p in general and may use it on somebody at
// position 2 or 3, but not at 4. A target of 0 means that none is named. Using a right on oneself
// is refused even when one's own position is listed.
bool mayDo(const Alliance &alliance, int64_t uid, PermissionEnum::Number what, int64_t target)
{
	// Read at the first call and then kept as long as the server runs.
	static const Value ranks = engine::readTable("tables/client/alliance_rank");
	for (const Value &right : ranks[alliance.position(uid)]["permissions"].items()) {
		if (right.at(1) != int(what))
			continue;
		if (!target)
			return true;
		for (const Value &position : right.at(2).items())
			if (position == alliance.position(target))
				return target != uid;
	}
	return false;
}

std::vector<Player *> peopleOf(World &world, const Alliance &alliance)
{
	std::vector<Player *> people;
	// Generated lords are members without a Player, so they are passed over. Players who are
	// offline are in the result; who pushes to it must ask isOnline() if that matters.
	for (int64_t uid : alliance.members)
		if (Player *player = world.player(uid))
			people.push_back(player);
	return people;
}

int64_t lastSeen(const World &world, int64_t uid)
{
	const Lord *lord = world.lord(uid);
	// Somebody who is here is seen now. An unknown uid is treated the same and so never seems long
	// absent.
	if (!lord || isHere(world, uid))
		return world.now();
	const Player *player = world.player(uid);
	// A generated lord was last seen when his stay ended: one who came at 1000 gives 2800. For a
	// player the later of leaving and login counts.
	return player ? std::max(player->leftTime(), lord->loginTime) : lord->loginTime + onlineSeconds;
}

void tellAlliance(World &world, int64_t aid, int64_t except)
{
	const Alliance *alliance = world.alliance(aid);
	if (!alliance)
		return;
	// Each member gets a record of his own, because position and permissions differ. except is a
	// player whose answer tells him the same; 0 leaves nobody out.
	for (Player *member : peopleOf(world, *alliance))
		if (member->uid() != except && member->isOnline())
			member->push("allianceSync", Value::table({{"own", ownRecord(*member)}}));
	// Applicants get what outsiders may know, so infoRecord() is called without isOwn and the
	// announcement stays empty.
	for (const Alliance::Apply &apply : alliance->applies) // they look at it
		if (Player *applicant = world.player(apply.uid); applicant && applicant->isOnline())
			applicant->push("allianceWholeSync", Value::table({{"allianceInfo", infoRecord(world, *alliance)},
															   {"memberList", memberList(world, *alliance)}}));
}

// The alliance must exist, for it is used without a test, and limits and rights are up to the
// caller. Membership is kept before anything is told, because ownRecord() reads the join time from
// it.
void joinAlliance(World &world, int64_t uid, int64_t aid)
{
	forget(world, uid, aid);
	world.join(uid, aid);
	const Alliance &alliance = *world.alliance(aid);
	if (Player *player = world.player(uid)) {
		Membership own = membershipOf(*player);
		own.joinTime = world.now();
		own.isPopup = true;
		own.removedFrom.clear();
		// The first time exchange() gives false, so the reward is granted. Later it gives true,
		// and |= leaves hasReward as it was: a reward not yet fetched outlasts a change of
		// alliance.
		own.hasReward |= !std::exchange(own.hasBeen, true);
		keep(*player, own);
		player->happened({.what = DeedEnum::ALLIANCE_JOINED});
	}
	bool isFounder = alliance.members.size() == 1;
	allianceNotice(world, aid, isFounder ? AllianceNoticeOpEnum::CREATE_ALLIANCE : AllianceNoticeOpEnum::JOIN_ALLIANCE,
				   Value::table({{"name", world.lord(uid)->nickname}}));
	tellAlliance(world, aid, isFounder ? uid : 0); // his form waits for the answer, which tells the same
}

void leaveAlliance(World &world, int64_t uid, AllianceNoticeOpEnum::Number how)
{
	const Lord *lord = world.lord(uid);
	// Remembered now, since join(uid, 0) takes the alliance from the lord while the steps below
	// still need it. For an unknown lord, or one in no alliance, nothing happens.
	int64_t aid = lord ? lord->allianceID : 0;
	if (!world.alliance(aid))
		return;
	// Has to come while he still belongs to the alliance, which the join below ends.
	if (Player *player = world.player(uid))
		keepDuelChests(*player);
	world.join(uid, 0);
	if (Player *player = world.player(uid)) {
		Membership own = membershipOf(*player);
		own.joinTime = 0;
		own.isPopup = false;
		bool isSentAway = how == AllianceNoticeOpEnum::KICKOUT_ALLIANCE;
		// Who leaves by himself gets an empty name. The alliance can still be asked for its name
		// even if he was the last, because an empty one is dissolved further down.
		own.removedFrom = isSentAway ? world.alliance(aid)->allianceName : "";
		keep(*player, own);
		// After keep(), as ownRecord() takes removedFrom from the state. Who leaves at his own
		// request gets his new picture with the answer.
		if (isSentAway)
			player->push("allianceSync", Value::table({{"own", ownRecord(*player)}, {"isKicked", true}}));
	}
	// The last one out ends the alliance; nobody is left to read a notice.
	if (world.alliance(aid)->members.empty())
		return world.dissolve(aid);
	allianceNotice(world, aid, how, Value::table({{"name", lord->nickname}}));
	tellAlliance(world, aid);
}

void applyToAlliance(World &world, int64_t uid, int64_t aid)
{
	Alliance &alliance = *world.alliance(aid);
	// One application for each lord: who applies again loses the old one and stands at the end
	// with the new time.
	std::erase_if(alliance.applies, [&](auto &apply) { return apply.uid == uid; });
	alliance.applies.push_back({.uid = uid, .applyTime = world.now()});
	if (Player *applicant = world.player(uid))
		applicant->happened({.what = DeedEnum::ALLIANCE_APPLIED, .which = aid});
	Value news =
		Value::table({{"applyInfo", applyRecord(world, alliance.applies.back())}, {"applyNum", alliance.applies.size()}});
	// Goes to those members who may see applications, each with a copy of its own.
	for (Player *member : peopleOf(world, alliance))
		if (mayDo(alliance, member->uid(), PermissionEnum::SEE_ALLIANCE_APPLY))
			member->push("allianceApplyNew", news.clone());
}

void appoint(World &world, int64_t aid, int64_t uid, int position)
{
	Alliance &alliance = *world.alliance(aid);
	// The leader is the one who stands first in members. With A, B, C and C appointed, A is
	// entered as deputy and the order becomes C, A, B. A must be entered before the order changes,
	// because leader() goes by it.
	if (position == AlliancePositionEnum::LEADER) { // the old one stands next to him
		alliance.officers[alliance.leader()] = AlliancePositionEnum::DEPUTY_LEADER;
		std::erase(alliance.members, uid);
		alliance.members.insert(alliance.members.begin(), uid);
	}
	// Leader and ordinary members have no entry in officers, so the old office is erased in any
	// case and just deputies and elite are written anew. This also clears the entry made above if
	// he was the leader already.
	alliance.officers.erase(uid);
	if (position == AlliancePositionEnum::DEPUTY_LEADER || position == AlliancePositionEnum::ELITE)
		alliance.officers[uid] = position;
	allianceNotice(world, aid, AllianceNoticeOpEnum::SET_MEMBER_POSITION,
				   Value::table({{"name", world.lord(uid)->nickname}, {"position", position}}));
	tellAlliance(world, aid);
}

bool deposeLeader(World &world, int64_t aid)
{
	Alliance &alliance = *world.alliance(aid);
	// The second value of impeach is how long a leader may stay away. While he is here lastSeen()
	// gives the present time, so his absence is 0.
	int64_t leader = alliance.leader(), patience = allianceRules(world)["impeach"].at(2).toWhole();
	if (alliance.members.size() < 2 || world.now() - lastSeen(world, leader) < patience)
		return false;
	// Taken out and put back at the end, he stays a member, and the second one leads by standing
	// first: A, B, C becomes B, C, A.
	alliance.remove(leader);
	alliance.members.push_back(leader);
	allianceNotice(world, aid, AllianceNoticeOpEnum::IMPEACH_LEADER, Value::table({{"name", world.lord(leader)->nickname}}));
	tellAlliance(world, aid);
	return true;
}

// Posted in the name of uid 0 and so of no lord. The two types are set here and replace fields of
// the same name in the content.
void allianceNotice(World &world, int64_t aid, AllianceNoticeOpEnum::Number what, Value content)
{
	content.set("imType", ImNoticeEnum::Alliance_Notice);
	content.set("opType", int(what));
	say(world, allianceChannel(aid), 0, engine::Json::encode(content), true);
}

} // namespace server
