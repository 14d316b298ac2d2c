/*
 * Chooses the Tab that shows a skill or a skill group. Both scriptOf functions go the same way: a
 * script registered under the effect's id comes first, then one that EffectScript makes from the
 * skill_show record, and last a plain one, so an unknown id is reported but still plays. The flows
 * hold their player by reference, so it must outlive the Tab. Some fixed ids are registered here
 * for the plain ways of casting and for effects that show nothing.
 */
#include "app/game/battleView/skills/skillActionConfig.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/read/skillRead.h"
#include "app/constdef/CommonDef.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/skills/EffectScript.h"
#include "app/game/battleView/skills/skillEffectRecords.h"
#include "app/game/battleView/units/BattleChar.h"
#include "engine/base/Log.h"

namespace game::skillActionConfig {

namespace {

template <class Player> Tab find(Player &player, const std::string &efxResID)
{
	// An empty Tab stands for "no script here" and sends scriptOf on to its next source.
	auto script = scripts<Player>().find(efxResID);
	return script == scripts<Player>().end() ? Tab() : script->second(player);
}

bool doesHarm(const Value &node)
{
	// Looks through the whole tree below the node, at any depth, but does not test the node
	// itself.
	for (const Value &child : node["subActions"].items())
		if (child["actType"] == int(BattleDef::ActType::EFFECT_DAMAGE) || doesHarm(child))
			return true;
	return false;
}

// A flash in the caster's element on everybody who is hit; who is hurt then plays the hit.
Tab plainSkill(SkillAction &player)
{
	// A target side other than the caster's counts as an attack. Harm to one's own side, or harm
	// without a caster, is found through the sub-actions. Both are settled when the Tab is made,
	// not when it runs.
	bool isAttack = player.getCaster() && player.getTargetBattleSide() != player.getCasterBattleSide();
	return flow([&player, isStruck = isAttack || doesHarm(player.actionData)](Context &) -> Flow<> {
		co_await g_t::skipFrames(1);
		std::string element = CommonDef::AttributeType2Str2[player.getCasterAttributeType()];
		// getTargetNode counts from 1. Targets without a node get no flash, but popAllTargets is
		// still called at the end.
		for (int i = 1; i <= static_cast<int>(player.getTargets().size()); i++)
			if (auto target = player.getTargetNode(i))
				player.battleView->playEffect("effect_battle_hit_" + element, target->getHitPoint());
		co_await g_t::delay(0.1);
		if (isStruck)
			player.playAttackedOfAllTargets();
		player.popAllTargets();
	});
}

Tab castGroup(SkillGroupAction &player, bool isBlack)
{
	return flow([&player, isBlack](Context &c) -> Flow<> {
		co_await g_t::skipFrames(1);
		// onSkillEffectEnd closes what this opens, so it has to stay behind the last awaited step.
		player.onSkillEffectBegin();
		auto caster = player.getCasterNode();
		// A normal attack, or a caster without a node, skips the show and the finish. Spell and
		// sub-skills run in any case.
		if (caster && !player.isNormalAttack)
			co_await c.call("show", caster->tabPlaySkillEfxShow());
		// This is not awaited: the darkening runs while the spell animation begins.
		if (isBlack)
			player.playBlackEffect(Value::table({{"playBlackDuration", 1.5}}));
		co_await c.call("spell", player.tabCasterSkillSpellAnimation());
		co_await c.call("perform", player.tabPerformSkillGroup());
		if (caster && !player.isNormalAttack)
			co_await c.call("finish", caster->tabPlaySkillEfxFinish());
		player.onSkillEffectEnd();
	});
}

Tab bareGroup(SkillGroupAction &player)
{
	return flow([&player](Context &c) -> Flow<> {
		co_await g_t::skipFrames(1);
		co_await c.call("perform", player.tabPerformSkillGroup());
	});
}

// Only skills are cast. What a buff, a follower, an item or the field does just happens.
Tab plainGroup(SkillGroupAction &player)
{
	// A skill group whose caster has no node is shown bare too, as nobody is there to cast it.
	bool isCast = player.actionData["actType"] == int(BattleDef::ActType::SKILL_GROUP) && player.getCasterNode();
	return isCast ? castGroup(player, !player.isNormalAttack) : bareGroup(player);
}

Tab nothingToSee(SkillAction &player)
{
	// Even an effect without a picture has to pop its targets, because that is part of a script's
	// task.
	return flow([&player](Context &) -> Flow<> {
		co_await g_t::skipFrames(1);
		player.popAllTargets();
	});
}

// What a developer wants to look at in place of the skill's own effect.
std::string previewed(const char *flag, const std::string &efxResID)
{
	// While the flag is on, its text replaces the id of whatever is played, before any script or
	// record is looked up.
	return developer::isOn(flag) ? gGlobalVal->gCheatFlag[flag].toText() : efxResID;
}

void tellUnknown(const std::string &efxResID, const char *param, const Value &id)
{
	// An id that has a record is not reported, even if no script came of it, and neither is an
	// empty one. The id is the key for reportOnce, so a repeated skill does not fill the log.
	if (!efxResID.empty() && !skillEffectRecords::of(efxResID))
		engine::reportOnce(efxResID, std::string(param) + " " + id.toText() + ": skill_show has no " + efxResID);
}

// By the names that rows use for them.
const Script<SkillGroupAction> bare{"-1", bareGroup};
const Script<SkillGroupAction> dark{"effect_skill_main_common_01",
									[](SkillGroupAction &player) { return castGroup(player, true); }};
const Script<SkillGroupAction> bright{"effect_skill_main_common_02",
									  [](SkillGroupAction &player) { return castGroup(player, false); }};
// "-3" and "-4" do the same as the two common effects above, with and without the darkening.
const Script<SkillGroupAction> darkToo{"-3", [](SkillGroupAction &player) { return castGroup(player, true); }};
const Script<SkillGroupAction> brightToo{"-4", [](SkillGroupAction &player) { return castGroup(player, false); }};
const Script<SkillAction> nothing{"-2", nothingToSee};
const Script<SkillAction> quietItem{"effect_item_40014", nothingToSee};

} // namespace

Tab scriptOf(SkillAction &player)
{
	std::string efxResID = previewed("previewSkillActionEfxResID", skillRead::getSkillEffectRes(player.actParam));
	BattleLogs::tell([&] { return "SkillAction efxResID " + efxResID; });
	if (Tab script = find(player, efxResID))
		return script;
	// The caster's element goes along, so that a record whose id names no element takes its
	// pictures from the caster.
	if (Tab script = EffectScript::of(efxResID, skillEffectRecords::of(efxResID, player.getCasterAttributeType()), player))
		return script;
	// What has no skillID is taken for a buff, and the report then names its buffID.
	bool isBuff = !player.actParam["skillID"];
	tellUnknown(efxResID, isBuff ? "buff" : "skill", player.actParam[isBuff ? "buffID" : "skillID"]);
	return plainSkill(player);
}

Tab scriptOf(SkillGroupAction &player)
{
	bool isItem = player.actionData["actType"] == int(BattleDef::ActType::ITEM_SKILL_GROUP); // its skills have rows of their own
	std::string efxResID = isItem
							   ? gConfig->getServerConfig("battle_item_skill", player.skillGroupID, true)["effectShow"].toText()
							   : skillRead::getSkillGroupEffectRes(player.skillGroupID);
	efxResID = previewed("previewSkillGroupActionEfxResID", efxResID);
	BattleLogs::tell([&] { return "SkillGroupAction " + std::to_string(player.skillGroupID) + " efxResID " + efxResID; });
	if (Tab script = find(player, efxResID))
		return script;
	// No element is passed here, so the default of 1 holds: a row found by its exact id has
	// "{element}" in its texts filled with "fire".
	if (Tab script = EffectScript::ofGroup(efxResID, skillEffectRecords::of(efxResID), player))
		return script;
	tellUnknown(efxResID, "skill group", player.skillGroupID);
	return plainGroup(player);
}

} // namespace game::skillActionConfig
