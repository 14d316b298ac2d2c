#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/read/peopleRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"

namespace game {

const Controller<BeautyFamilyCtrl> beautyFamilyCtrlEntry{"BeautyFamilyCtrl", Stage::EARLY};

static std::string shown(int clan)
{
	return "Game:Beauty:family" + std::to_string(clan) + "-integer";
}

int BeautyFamilyCtrl::getFamilyLevel(int clan)
{
	int closeness = 0, level = 0;
	for (const Beauty &beauty : ctrl<BeautyCtrl>().getBeautyList())
		if (beautyRead::getBeautyClan(beauty.partnerID) == clan)
			closeness += beauty.intimateLv;
	for (const Value &need : beautyRead::getClanCfg(clan)["levels"].items())
		level += closeness >= need.toInt();
	return level;
}

std::optional<int> BeautyFamilyCtrl::hasNewUnlockForShowTip(int clan) const
{
	int level = getFamilyLevel(clan);
	return level > ZadaDConfigGet(shown(clan), {.byUID = true}).toInt() ? std::optional(level) : std::nullopt;
}

void BeautyFamilyCtrl::setShowTipFamilyLevelRecord(int clan, int level) const
{
	ZadaDConfigSet(shown(clan), level, {.byUID = true});
}

} // namespace game
