#include "app/game/visits/VisitConfig.h"

#include "app/common/localized/i18n.h"
#include "server/ServerEnum.h"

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

} // namespace game::VisitConfig
