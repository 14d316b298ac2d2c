#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"

#include "app/common/helpers/attributes.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "server/families.h"

namespace game {

const Controller<BeautyFamilyCtrl> beautyFamilyCtrlEntry{"BeautyFamilyCtrl", Stage::EARLY};

static std::string shown(int clan)
{
	return "Game:Beauty:family" + std::to_string(clan) + "-integer";
}

int BeautyFamilyCtrl::getCloseness(int clan)
{
	int closeness = 0;
	for (const Beauty &beauty : ctrl<BeautyCtrl>().getBeautyList())
		if (beautyRead::getBeautyClan(beauty.partnerID) == clan)
			closeness += beauty.intimateLv;
	return closeness;
}

int BeautyFamilyCtrl::getFamilyLevel(int clan)
{
	return server::familyLevel(beautyRead::getClanCfg(clan), getCloseness(clan));
}

Value BeautyFamilyCtrl::getGain(int clan, int level)
{
	Value gain = beautyRead::getClanCfg(clan)["gains"].at(level);
	auto shown = AttributeFormater::formatAttrByAttrList(gain ? Value::list({gain}) : Value::list());
	if (shown.empty())
		return "";
	return i18nt(attributeRead::getSpecificationCfg(shown.front().type)["descID"], {{"Num", shown.front().value}});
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
