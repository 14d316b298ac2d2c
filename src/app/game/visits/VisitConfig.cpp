#include "app/game/visits/VisitConfig.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "server/PlayerEnum.h"

namespace game::VisitConfig {

const UnlockSystem unlockSys{"visit_area"};

Value getLockStr(const Value &conditions)
{
	Value partner;
	for (const Value &condition : conditions.items())
		if (condition.at(1) == int(ConditionTypeEnum::PARTNER))
			partner = condition;
	if (partner && !UnlockLogic::isUnlock(Value::list({partner})))
		return UnlockLogic::getUnlockDesc(Value::list({partner}));
	std::string text;
	for (const Value &condition : conditions.items())
		if (Value want = UnlockLogic::getUnlockDesc(Value::list({condition})); want && condition != partner)
			text += (text.empty() ? "" : ",") + i18nt_parse(want).toText();
	return text.empty() ? Value() : Value(text);
}

constexpr const char *seenPeople = "Game:VisitBuildView:seenPeople-table"; // by area, how many

static int peopleOf(int areaID)
{
	int count = 0;
	if (unlockSys.isUnlock(areaID))
		for (const Value &row : visitRead::getAreaCharacterCfg(areaID))
			count += UnlockLogic::isUnlock(row["unlock"]);
	return count;
}
int newPeople(int areaID)
{
	return std::max(0, peopleOf(areaID) - ZadaDConfigGet(seenPeople, {.byUID = true})[Value(areaID)].toInt());
}
void setSeen(int areaID)
{
	if (!newPeople(areaID))
		return;
	Value seen = ZadaDConfigGet(seenPeople, {.byUID = true});
	seen = seen ? seen.clone() : Value::table();
	seen.set(areaID, peopleOf(areaID));
	ZadaDConfigSet(seenPeople, seen, {.byUID = true});
	send("MESSAGE_SERVER_SEARCH_REDNTC");
}

} // namespace game::VisitConfig
