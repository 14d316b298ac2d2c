#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

namespace game {

namespace {

struct BattleActionHeroPropertyChange : BattleAction {
	void play() override
	{
		auto unit = battleView->getCharNodeByInfo(actParam["target"]);
		std::string key = actParam["attrKey"].toText();
		int64_t value = actParam["attrValue"].toWhole();
		if (!unit || key.empty())
			return;
		if (const Value &delta = actParam["delta"]) // casts run side by side: an older value may come last
			value = unit->getProperty(key) + delta.toWhole();
		if (key == "healthCurrent") {
			unit->changeTo_HP(value);
		} else if (key == "manaCurrent") {
			unit->changeTo_MP(value);
		} else if (key == "tauntStatus") { // counts who makes it taunt
			unit->addProperty(key, value ? 1 : -1);
			unit->updateView_TauntStatus();
			return;
		} else {
			unit->setProperty(key, value);
		}
		if (key == "shield")
			unit->updateView_Shield();
		if (key == "unSkill" || key == "inConfusion" || key == "unMana")
			unit->updateCDCounter();
		if (key.starts_with("health")) {
			if (key != "healthCurrent")
				unit->changeTo_HP(unit->getAttr_healthCurrent()); // tells the new maximum
			unit->updateView_HP(true);
		}
		if (key.starts_with("mana")) {
			if (key == "manaMax") {
				unit->changeTo_MP(unit->getAttr_manaCurrent()); // it may be full now, or no longer
				unit->syncActiveSkillNeedMana();
			}
			unit->updateView_MP(true);
		}
	}
};

const BattleActionClass<BattleActionHeroPropertyChange> battleActionHeroPropertyChangeEntry{"BattleActionHeroPropertyChange"};

} // namespace

} // namespace game
