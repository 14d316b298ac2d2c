#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/result/BattleDamageTally.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/sdk/soundAux.h"

namespace game {

namespace {

// A gem strikes one enemy: its blow, the text, the health; then whatever else follows.
struct BattleActionGemAttacked : BattleAction {
	Flow<> tabBattleActionDetail(Context &) override
	{
		const Value &effect = actParam["effect"];
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		const char *cue = "sound_battle_gemattack_normal";
		if (effect["restrainType"] == int(BattleDef::RestrainType::RESTRAIN))
			cue = "sound_battle_gemattack_enhance";
		else if (effect["restrainType"] == int(BattleDef::RestrainType::RESTRAINED))
			cue = "sound_battle_gemattack_weaken";
		soundAux->playName(cue);
		if (unit) {
			static constexpr const char *factionNames[] = {"", "flame", "frost", "nature", "dark", "light", ""};
			unit->playAttackedByElimination();
			if (effect["isHitWeakPoint"].toBool())
				unit->increaseWeakCount();
			if (effect["HP"].toWhole() > 0) // else a follower has taken the blow
				unit->playEffectLabelOnQueue(effect, unit->getOffsetOfGemAttackedEffectLabel(actParam["gem"]),
											 factionNames[std::clamp(actParam["gem"]["gemFactionType"].toInt(), 0, 6)]);
		}
		Value others = Value::list();
		for (const Value &child : actionData["subActions"].items()) {
			Value param = child["actParam"];
			if (param["effect"]["hpChange"] && !param["playerFlag_effectDamagePlayed"]) {
				param.set("playerFlag_effectDamagePlayed", true);
				if (auto hurt = battleView->getCharNodeByInfo(param["target"])) {
					hurt->change_HP(param["effect"]["hpChange"].toWhole());
					hurt->updateView_HP(true);
					BattleDamageTally::countBlow(*battleView, param["target"], param["effect"]);
				}
			}
			if (child["actType"] == int(BattleDef::ActType::HERO_GENERATE_MANA))
				call("mana", of(child, battleView));
			else
				others.push(child);
		}
		actionData.set("subActions", others);
		co_await g_t::delay(0.1);
	}
};

const BattleActionClass<BattleActionGemAttacked> battleActionGemAttackedEntry{"BattleActionGemAttacked"};

} // namespace

} // namespace game
