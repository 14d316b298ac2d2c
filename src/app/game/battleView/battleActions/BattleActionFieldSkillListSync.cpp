#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/ConfigManager.h"
#include "app/game/battleView/BattleLimits.h"
#include "app/game/battleView/BattleView.h"

namespace game {

namespace {

// What lies on the battlefield stands beside the limits, where its text can be read.
struct BattleActionFieldSkillListSync : BattleAction {
	void play() override
	{
		for (const Value &id : actParam["skillIDList"].items())
			if (Value row = gConfig->getServerConfig("skill_field", id.toInt(), true); row["showText"])
				battleView->limits->showFieldBuff(row["showIcon"].toWhole(), row["showText"].toWhole(), row["name"]);
	}
};

const BattleActionClass<BattleActionFieldSkillListSync> entry{"BattleActionFieldSkillListSync"};

} // namespace

} // namespace game
