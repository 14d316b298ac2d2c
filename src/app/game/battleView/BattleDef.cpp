/*
 * Answers questions about the shared battle constants: how an action type is played, whether a
 * rule of comparison holds, and which anchor a name stands for. The functions keep no state and
 * depend on their arguments alone. Unknown action types and names that form no valid anchor yield
 * an empty optional, which callers must check.
 */
#include "app/game/battleView/BattleDef.h"

#include <algorithm>

namespace game::BattleDef {

namespace {

bool holds(const Value &list, const Value &value)
{
	// Lists count from 1, so the last index is size() itself.
	for (size_t i = 1; i <= list.size(); i++)
		if (list.at(i) == value)
			return true;
	return false;
}

// With two lists one common element is enough: {1, 2} and {2, 3} are equal here, while an empty
// list on either side matches nothing. A single value on the left is compared directly, even with
// a list.
bool equal(const Value &left, const Value &right)
{
	if (!left.isList())
		return left == right;
	if (!right.isList())
		return holds(left, right);
	for (size_t i = 1; i <= right.size(); i++)
		if (holds(left, right.at(i)))
			return true;
	return false;
}

} // namespace

std::optional<ActTypeRow> ActTypeConfig(int actType)
{
	// What sets the stage plays alone; what units do to each other runs side by side.
	static constexpr int alone[] = {
		ActType::GAME_BEGIN,
		ActType::GAME_OVER,
		ActType::TEAM_ENTER,
		ActType::BATTLE_BEGIN,
		ActType::BATTLE_END,
		ActType::GEM_BOARD,
		ActType::ROUND_BEGIN,
		ActType::ROUND_END,
		ActType::REBIRTH_CHECK,
		ActType::REBIRTH,
		ActType::ELIMINATE_ATTACK,
		ActType::EFFECT_BOARD_CHANGE,
		ActType::EFFECT_BOARD_RESET,
		ActType::GEM_FILL_AFTER_DESTRUCT,
		ActType::GEM_SELF_DESTRUCT_GROUP,
	};
	std::string_view words = ActType::words(actType);
	if (words.empty())
		return {};
	bool isAlone = std::find(std::begin(alone), std::end(alone), actType) != std::end(alone);
	return ActTypeRow{"BattleAction" + std::string(words), isAlone ? ActPlayType::SEQUENCE : ActPlayType::PARALLEL};
}

bool JudgeRuleAction(int judgeRule, const Value &left, const Value &right)
{
	switch (judgeRule) {
	case JudgeRule::LESS: return left.toReal() < right.toReal();
	case JudgeRule::EQUAL: return equal(left, right);
	case JudgeRule::GREATER: return left.toReal() > right.toReal();
	// NONE and unknown rules set no condition, so they hold.
	default: return true;
	}
}

std::optional<int> SkillEffectPositionType(std::string_view name)
{
	// Split at the last underscore, since target types contain underscores themselves:
	// "TARGET_UNIT_UNIT_TOP" becomes TARGET_UNIT_UNIT and TOP, 200 + 2 = 202.
	size_t split = name.rfind('_');
	if (split == std::string_view::npos)
		return {};
	auto targetType = membersOf<SkillEffectTargetType>().value(name.substr(0, split));
	auto position = membersOf<AreaPositionType>().value(name.substr(split + 1));
	if (!targetType || !position)
		return {};
	switch (*targetType) {
	case SkillEffectTargetType::GEM_UNIT:
	case SkillEffectTargetType::GEM_AREA:
		if (*position != AreaPositionType::CENTER)
			return {};
		break;
	case SkillEffectTargetType::TARGET_AREA:
	case SkillEffectTargetType::CASTER_STANDIN:
	case SkillEffectTargetType::CASTER_AREA:
	case SkillEffectTargetType::FIELD_AREA:
	case SkillEffectTargetType::SCREEN_AREA: break;
	default: // a unit has no sides
		if (*position == AreaPositionType::LEFT || *position == AreaPositionType::RIGHT)
			return {};
	}
	// Target types are multiples of 100 and positions stay below that, so decomposeEfxPosType can
	// take the sum apart: 305 becomes 300 and 5.
	return *targetType + *position;
}

} // namespace game::BattleDef
