#include "battle/BattleTale.h"

#include "battle/BattleEnums.h"

using engine::Value;

namespace battle {

static std::string call(const std::function<std::string(int)> &name, int id, const char *kind)
{
	std::string known = name ? name(id) : "";
	return known.empty() ? std::string(kind) + " " + std::to_string(id) : known;
}

std::string BattleTale::tell(const Value &root)
{
	text_.clear();
	node(root, 0);
	return std::move(text_);
}

void BattleTale::line(int depth, const std::string &text)
{
	text_.append(static_cast<size_t>(depth) * 2, ' ').append(text).append("\n");
}

BattleTale::Known *BattleTale::known(const Value &reference)
{
	auto found = units_.find({reference["battleSide"].toText(), reference["uniqueID"].toInt()});
	return found == units_.end() ? nullptr : &found->second;
}

std::string BattleTale::who(const Value &reference) const
{
	const Known *unit = const_cast<BattleTale *>(this)->known(reference);
	return unit ? unit->name : "nobody";
}

static std::string number(const Value &value)
{
	return std::to_string(value.toWhole());
}

// Who they are and what health they have, for the line and for all that follows.
std::string BattleTale::meet(const Value &team)
{
	std::string list;
	for (const Value &unit : team["teamConfig"].items()) {
		const Value &hero = unit["hero"];
		Known &known = units_[{team["battleSide"].toText(), unit["uniqueID"].toInt()}];
		known.name = call(nameOf, hero["heroID"].toInt(), "unit");
		if (team["battleSide"].text() == BattleSide::DEFENDER)
			known.name += " (" + number(unit["uniqueID"]) + ")";
		known.health = hero["healthCurrent"].toWhole();
		list += (list.empty() ? "" : ", ") + known.name + " " + std::to_string(known.health);
	}
	return list;
}

void BattleTale::healthChange(Known &unit, const Value &effect, int depth)
{
	int64_t change = effect["hpChange"].toWhole();
	bool isDodge = effect["isDodge"].toBool(), isShield = effect["isShield"].toBool();
	unit.health += change;
	if (change || isDodge || isShield)
		line(depth, unit.name + " " + (change > 0 ? "+" : "") + std::to_string(change) +
						(effect["isCritical"].toBool() ? "!" : "") +
						(isDodge    ? " (dodged)"
						 : isShield ? " (shield)"
									: "") +
						", " + std::to_string(unit.health) + " left");
}

void BattleTale::node(const Value &action, int depth)
{
	int kind = action["actType"].toInt();
	const Value &param = action["actParam"], &effect = param["effect"];
	bool deeper = true;
	switch (kind) {
	case ActionEnum::BATTLE_BEGIN: line(depth, "=== wave " + number(param["battleCount"])); break;
	case ActionEnum::TEAM_ENTER: line(depth, param["battleSide"].toText() + ": " + meet(param)); break;
	case ActionEnum::ROUND_BEGIN: line(depth, "--- round " + number(param["round"]) + ", " + param["battleSide"].toText()); break;
	case ActionEnum::ELIMINATE_ATTACK:
		if (!param["boomList"]) {
			line(depth, "the move is refused");
			break;
		}
		line(depth, "combo " + number(param["combo"]) + ": " + std::to_string(param["boomList"].size()) + " gems" +
						(param["specialGems"].empty() ? "" : ", a special one is left") +
						(param["bShuffle"] ? ", shuffled" : ""));
		break;
	case ActionEnum::SKILL_GROUP:
		line(depth, who(param["caster"]) + " uses " + call(skillOf, param["skillGroupID"].toInt(), "skill"));
		break;
	case ActionEnum::USE_ITEM: line(depth, "item " + number(param["itemID"])); break;
	case ActionEnum::FIELD_SKILL_GROUP: line(depth, "the field strikes"); break;
	case ActionEnum::BUFF_TRIGGER_GROUP:
		line(depth, who(param["caster"]) + "'s " + call(buffOf, param["buffID"].toInt(), "buff") + " acts");
		break;
	case ActionEnum::SKILL_ATTACKED:
		if (!param["isHit"])
			line(depth, "misses " + who(param["target"]));
		break;
	case ActionEnum::EFFECT_DAMAGE:
	case ActionEnum::EFFECT_CURE:
		if (Known *unit = known(param["target"]))
			healthChange(*unit, effect, depth);
		break;
	case ActionEnum::HERO_DEAD: line(depth, who(param["target"]) + " falls"); break;
	case ActionEnum::HERO_REVIVAL:
		if (Known *unit = known(param["target"]))
			unit->health = effect["healthCurrent"].toWhole();
		line(depth, who(param["target"]) + " stands up again");
		break;
	case ActionEnum::HERO_BECOME_GHOST: line(depth, who(param["target"]) + " fights on as a ghost"); break;
	case ActionEnum::HERO_REINCARNATION: line(depth, who(param["target"]) + " takes another form"); break;
	case ActionEnum::BUFF_ADD:
		line(depth, who(param["target"]) + " gets " + call(buffOf, param["buffID"].toInt(), "buff"));
		break;
	case ActionEnum::BUFF_RESIST: line(depth, who(param["target"]) + " resists"); break;
	case ActionEnum::FOLLOWER_CREATE:
		line(depth, who(param["target"]) + " gets " + std::to_string(param["newFollowerList"].size()) + " followers");
		break;
	case ActionEnum::EFFECT_BOARD_RESET: line(depth, "the board is shuffled"); break;
	case ActionEnum::EFFECT_BOARD_CHANGE: line(depth, std::to_string(param["changeList"].size()) + " gems change"); break;
	case ActionEnum::GEM_SELF_DESTRUCT: line(depth, "a gem goes off"); break;
	case ActionEnum::REBIRTH_CHECK: line(depth, "all heroes have fallen"); break;
	case ActionEnum::GAME_OVER:
		line(depth,
			 "=== " + param["winnerSide"].toText() + " wins after " + number(param["recordData"]["totalRound"]) + " rounds");
		break;
	case ActionEnum::DATA_SYNC_AFTER_MOVE:
		if (param["refused"])
			line(depth, "refused: " + param["reason"].toText());
		deeper = false;
		break;
	default: break;
	}
	static constexpr int indented[] = {ActionEnum::ELIMINATE_ATTACK,  ActionEnum::SKILL_GROUP,
									   ActionEnum::USE_ITEM,          ActionEnum::ROUND_BEGIN,
									   ActionEnum::FIELD_SKILL_GROUP, ActionEnum::BUFF_TRIGGER_GROUP};
	if (std::find(std::begin(indented), std::end(indented), kind) != std::end(indented))
		depth++;
	if (deeper)
		for (const Value &child : action["subActions"].items())
			node(child, depth);
}

} // namespace battle
