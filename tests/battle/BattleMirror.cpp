/*
 * Rebuilds both teams, the gem board and the end of a battle from action trees alone, then checks
 * the rebuilt state against the real battle. play applies a node to the shared teams and board and
 * goes on to its children, so trees must be played in the order in which they came. What doesn't
 * fit is kept as a complaint and playing goes on. compare, called afterwards, gives the first
 * complaint or else the first difference it meets, and an empty text when it finds neither.
 */
#include "battle/BattleMirror.h"

#include "battle/gem/GemMatchUtils.h"

using battle::ActionEnum, battle::Attribute;
using engine::Value;

void BattleMirror::complain(const std::string &text, const Value &node)
{
	complaints.push_back(text + ": " + std::string(ActionEnum::name(node["actType"].toInt())) + " " + node["actParam"].dump(4));
}

// The id is the place in the list, counted from 1; 0, one past the end, or a negative number,
// which the cast makes huge, gives null. The pointer leads into the vector in teams, so it must
// not be kept past the next TEAM_ENTER of that side.
BattleMirror::Unit *BattleMirror::find(const Value &reference)
{
	auto team = teams.find(reference["battleSide"].toText());
	size_t id = static_cast<size_t>(reference["uniqueID"].toInt());
	return team == teams.end() || id < 1 || id > team->second.size() ? nullptr : &team->second[id - 1];
}

void BattleMirror::play(const Value &node)
{
	int kind = node["actType"].toInt();
	const Value &param = node["actParam"], &effect = param["effect"];
	kinds[kind]++;
	// Such a node is counted above, but its children are not followed.
	if (ActionEnum::name(kind).empty() || !param.isTable() || !node["subActions"].isList())
		return complain("not a node", node);
	Unit *unit = find(param["target"]);
	if (param.has("target") && !unit)
		complain("nobody there", node);
	auto move = [&](int key, int64_t delta) { unit->attributes[key] += delta; };
	switch (kind) {
	case ActionEnum::TEAM_ENTER: {
		std::vector<Unit> &team = teams[param["battleSide"].toText()];
		// The old list is set aside, since attackers who enter again take buffs, followers and
		// death from whoever had the same place, while their attributes come fresh from the
		// config.
		std::vector<Unit> before = std::move(team);
		team.clear();
		for (const Value &config : param["teamConfig"].items()) {
			Unit entered;
			for (int key = 0; key < Attribute::COUNT; key++)
				entered.attributes[key] = config["hero"][Attribute::key(key)].toWhole();
			entered.index = config["hero"]["index"].toInt();
			if (config["uniqueID"].toInt() != static_cast<int>(team.size()) + 1)
				complain("the unique id is not the place in the list", node);
			if (param["battleSide"].text() == battle::BattleSide::ATTACKER && !before.empty()) { // heroes stay
				entered.buffs = before[team.size()].buffs;
				entered.followers = before[team.size()].followers;
				entered.dead = before[team.size()].dead;
			} else {
				entered.dead = entered.attributes[Attribute::HEALTH_CURRENT] == 0;
			}
			team.push_back(entered);
		}
		break;
	}
	case ActionEnum::BUFF_ATTACK:
		if (!find(param["caster"]))
			complain("nobody strikes", node);
		break;
	// hpChange has its own sign, below zero for damage, so blows and cures are added alike;
	// realCostMana has to come negative, too.
	case ActionEnum::EFFECT_DAMAGE:
	case ActionEnum::EFFECT_CURE: move(Attribute::HEALTH_CURRENT, effect["hpChange"].toWhole()); break;
	case ActionEnum::HERO_GENERATE_MANA: move(Attribute::MANA_CURRENT, effect["realAddMana"].toWhole()); break;
	case ActionEnum::HERO_COST_MANA: move(Attribute::MANA_CURRENT, effect["realCostMana"].toWhole()); break;
	// Taunts are counted, everything else is set outright: when one of two taunts ends, 1 is left
	// and he still taunts.
	case ActionEnum::HERO_PROPERTY_CHANGE:
		if (int key = Attribute::fromKey(param["attrKey"].text()); key == Attribute::TAUNT_STATUS)
			move(key, param["attrValue"].toWhole() ? 1 : -1);
		else
			unit->attributes[key] = param["attrValue"].toWhole();
		break;
	case ActionEnum::HERO_REINCARNATION:
	case ActionEnum::REMOVE_REINCARNATION:
		for (auto [key, value] : param[kind == ActionEnum::HERO_REINCARNATION ? "reincarnationInfo" : "originInfo"].entries())
			if (key.text() != "reincarnationID")
				unit->attributes[Attribute::fromKey(key.text())] = value.toWhole();
		break;
	case ActionEnum::HERO_DEAD:
		if (unit->dead)
			complain("dead already", node);
		unit->dead = true;
		unit->followers.clear();
		break;
	case ActionEnum::HERO_REVIVAL:
		unit->dead = false;
		unit->attributes[Attribute::HEALTH_CURRENT] = effect["healthCurrent"].toWhole();
		break;
	case ActionEnum::HERO_POSITION_CHANGE: {
		std::vector<Unit> &team = teams[param["battleSide"].toText()];
		const Value &list = param["changeList"];
		// The pairs of old and new index are looked up in a copy: with 1, 2, 2, 1 two units change
		// places, while in the live list the first would become 2 and then 1 again.
		std::vector<Unit> before = team;
		for (size_t i = 1; i < list.size(); i += 2)
			for (size_t u = 0; u < team.size(); u++)
				if (before[u].index == list.at(i).toInt())
					team[u].index = list.at(i + 1).toInt();
		break;
	}
	case ActionEnum::BUFF_ADD: unit->buffs[param["buffID"].toInt()]++; break;
	case ActionEnum::BUFF_DESTROY:
		if (--unit->buffs[param["buffID"].toInt()] < 0)
			complain("no such buff", node);
		break;
	case ActionEnum::FOLLOWER_CREATE:
	case ActionEnum::FOLLOWER_TOP_HP_SYNC:
		// Removal comes before the front is set: of 100 and 50, with removeNum 1 and topHp 30, a
		// single follower with 30 is left.
		unit->followers.erase(unit->followers.begin(),
							  unit->followers.begin() + std::min<long>(param["removeNum"].toInt(), long(unit->followers.size())));
		for (const Value &follower : param["newFollowerList"].items())
			unit->followers.push_back(follower["hp"].toWhole());
		if (kind == ActionEnum::FOLLOWER_TOP_HP_SYNC && !unit->followers.empty())
			unit->followers.front() = param["topHp"].toWhole();
		break;
	case ActionEnum::GAME_OVER:
		if (gameOver)
			complain("over twice", node);
		gameOver = param;
		break;
	case ActionEnum::GEM_CHANGE_KIND_TYPE: {
		int at = battle::RC2Index(param["gem"]["row"].toInt(), param["gem"]["col"].toInt());
		// The remainder drops everything from the seventh digit up, so 2'345'678 gives 345'678;
		// compare does the same on both sides.
		battle::GemConfig gem = battle::DecodeGemConfigID(static_cast<int>(board.at(at).toWhole() % 1'000'000));
		board.set(at, battle::EncodeGemConfigID(gem.faction, param["kindType"].toInt(), gem.effect));
		break;
	}
	default: break;
	}
	// the board: what the last node that speaks of it says
	if (param.has("newGemList"))
		board = param["newGemList"];
	else if (param.has("allGemList"))
		board = param["allGemList"];
	if (unit && (unit->attributes[Attribute::HEALTH_CURRENT] < 0 || unit->attributes[Attribute::MANA_CURRENT] < 0))
		complain("below zero", node);
	// unit is not touched from here on, so a child may replace the team it points into.
	for (const Value &child : node["subActions"].items())
		play(child);
}

std::string BattleMirror::compare(const battle::Battle &battle)
{
	if (!complaints.empty())
		return complaints.front();
	for (auto [side, units] : {std::pair("attacker", &battle.heroes()), std::pair("defender", &battle.enemies())}) {
		if (teams[side].size() != units->size())
			return std::string(side) + " has another size";
		for (size_t i = 0; i < units->size(); i++) {
			const battle::Unit &real = (*units)[i];
			Unit &told = teams[side][i];
			auto who = [&] { return std::string(side) + " " + std::to_string(i + 1) + " "; };
			for (int key = 0; key < Attribute::COUNT; key++) {
				int64_t value = real.attributes[key];
				// From UN_SKILL on, it only matters whether a value is above zero, so 2 against 1
				// passes.
				if (key >= Attribute::UN_SKILL)
					value = value > 0;
				int64_t known = told.attributes[key];
				if (value != (key >= Attribute::UN_SKILL ? known > 0 : known))
					return who() + Attribute::key(key) + " is " + std::to_string(value) + ", told " + std::to_string(known);
			}
			if (real.health() < 0 || real.health() > real.healthMax() || real.mana() < 0 || real.mana() > real.manaMax())
				return who() + "is out of bounds";
			// Of the followers only the number is compared, not their health.
			if (real.dead != told.dead || real.index != told.index || real.followers.size() != told.followers.size())
				return who() + "differs in death, place or followers";
			std::map<int, int> buffs;
			for (const battle::Buff &buff : real.buffs)
				buffs[buff.row->id]++;
			// An id that was added and destroyed stays here with 0, and buffs[id] gives 0 for an
			// id the real unit lacks, so the two agree.
			for (auto [id, count] : told.buffs)
				if (buffs[id] != count)
					return who() + "has buff " + std::to_string(id) + " " + std::to_string(buffs[id]) + " times, told " +
						   std::to_string(count);
		}
	}
	Value real = battle.board().packAllGemList();
	for (size_t i = 1; i <= real.size(); i++) // without hit and round points
		if (real.at(i).toWhole() % 1'000'000 != board.at(i).toWhole() % 1'000'000)
			return "the board differs at " + std::to_string(i) + ": " + real.at(i).dump() + ", told " + board.at(i).dump();
	return {};
}
