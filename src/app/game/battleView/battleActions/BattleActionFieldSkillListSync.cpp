#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/game/battleView/BattleLimits.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

// What lies on the battlefield stands beside the limits, where its text can be read; and in how many rounds it acts.
void showField(const BattleView &view, int id, const std::string &after = {})
{
	if (Value row = gConfig->getServerConfig("skill_field", id, true); row["showText"])
		view.limits->showFieldBuff(row["showIcon"].toWhole(), row["showText"].toWhole(), i18n(row["name"]) + after);
}

struct BattleActionFieldSkillListSync : BattleAction {
	void play() override
	{
		for (const Value &id : actParam["skillIDList"].items())
			showField(*battleView, id.toInt());
	}
};

struct BattleActionFieldSkillRoundSync : BattleAction {
	void play() override { showField(*battleView, actParam["skillFieldID"].toInt(), ": " + actParam["leftRound"].toText()); }
};

struct BattleActionFieldSkillAttrSync : BattleAction {}; // the buffs that it lays on everybody show themselves

const BattleActionClass<BattleActionFieldSkillListSync> list{"BattleActionFieldSkillListSync"};
const BattleActionClass<BattleActionFieldSkillRoundSync> round{"BattleActionFieldSkillRoundSync"};
const BattleActionClass<BattleActionFieldSkillAttrSync> attributes{"BattleActionFieldSkillAttrSync"};

} // namespace

} // namespace game
