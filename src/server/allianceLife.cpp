#include "battle/NRand.h"
#include "server/AllianceEnum.h"
#include "server/Feature.h"
#include "server/alliance.h"

#include <algorithm>

// What generated lords do in their alliances: they come and apply, let others in, promote who stays, travel, and buy things that
// hold something for all.
namespace server {

namespace {

constexpr int64_t day = World::secondsOfDay;
constexpr int joining = 1500, travelling = 60, buying = 2500; // of 10000, a day
constexpr int64_t journey = 12 * day;
constexpr size_t crowd = 25; // where one of them leads, the other places are for people

bool isGenerated(World &world, int64_t uid)
{
	const Lord *lord = world.lord(uid);
	return lord && lord->isRobot;
}

bool hasRoom(World &world, const Alliance &alliance, const Lord &lord)
{
	return !isFull(world, alliance) &&
		   (!lord.isRobot || alliance.members.size() < crowd || !isGenerated(world, alliance.leader()));
}

// A generated leader, or in his absence another one, lets in who has applied.
void letIn(World &world, int64_t aid)
{
	const Alliance *alliance = world.alliance(aid);
	if (!alliance || !isGenerated(world, alliance->leader()))
		return;
	for (const Alliance::Apply &apply : std::vector(alliance->applies))
		if (const Lord *lord = world.lord(apply.uid); lord && !lord->allianceID && hasRoom(world, *alliance, *lord))
			joinAlliance(world, apply.uid, aid);
}

void lookForOne(World &world, Lord &lord, battle::NRand &random)
{
	std::vector<const Alliance *> open = world.alliances();
	std::erase_if(open, [&](const Alliance *one) { return lord.trophyNum < one->trophyLimit || !hasRoom(world, *one, lord); });
	if (open.empty() || !random.chance(joining))
		return;
	const Alliance &chosen = *open[static_cast<size_t>(random.RandomInt(0, static_cast<int>(open.size()) - 1))];
	if (!chosen.isVerify)
		joinAlliance(world, lord.uid, chosen.aid);
	else
		applyToAlliance(world, lord.uid, chosen.aid);
}

// Who has been with them for some days rises, one step at a time.
void promote(World &world, const Alliance &alliance)
{
	struct Step {
		int from, to;
		int64_t days;
	};
	constexpr Step steps[] = {{AlliancePositionEnum::ORDINARY, AlliancePositionEnum::ELITE, 1},
							  {AlliancePositionEnum::ELITE, AlliancePositionEnum::DEPUTY_LEADER, 4}};
	for (Player *member : peopleOf(world, alliance))
		for (const Step &step : steps)
			if (alliance.position(member->uid()) == step.from &&
				world.now() - member->state("alliance")["joinTime"].toWhole() >= step.days * day)
				return appoint(world, alliance.aid, member->uid(), step.to);
}

void buySomething(World &world, const Lord &lord, battle::NRand &random)
{
	std::vector<int64_t> goods;
	for (auto [id, row] : world.table("gift_config_new").entries())
		if (row["extraAllianceContent"])
			goods.push_back(id.toWhole());
	if (!goods.empty() && random.chance(buying))
		sharePresent(world, lord, goods[static_cast<size_t>(random.RandomInt(0, static_cast<int>(goods.size()) - 1))]);
}

void act(World &world, Lord &lord, battle::NRand &random)
{
	const Alliance *alliance = world.alliance(lord.allianceID);
	if (!alliance)
		return lookForOne(world, lord, random);
	bool isLeader = alliance->leader() == lord.uid;
	if (!isLeader && alliance->members.size() > crowd && isGenerated(world, alliance->leader()))
		return leaveAlliance(world, lord.uid);
	buySomething(world, lord, random);
	letIn(world, alliance->aid);
	if (!isLeader)
		return;
	promote(world, *alliance);
	if (random.chance(travelling))
		lord.awayUntil = world.now() + journey;
}

// Somebody has applied: he needn't wait for a day.
void answerSoon(World &world, int64_t aid)
{
	constexpr int64_t thinking = 20;
	world.later(thinking, [&world, aid] { letIn(world, aid); });
}

void load(Player &player) // the server may have ended before anybody had looked at it
{
	for (const Alliance *alliance : player.world().alliances())
		if (std::ranges::count(alliance->applies, player.uid(), &Alliance::Apply::uid))
			answerSoon(player.world(), alliance->aid);
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::ALLIANCE_APPLIED)
		answerSoon(player.world(), deed.which);
	else if (deed.what == DeedEnum::GOODS_BOUGHT)
		sharePresent(player.world(), player.lord(), deed.which);
}

const Register life{{.name = "allianceLife", .load = load, .heard = heard, .lordActs = act}};

} // namespace

} // namespace server
