/*
 * Reads what a request for a team may contain: the choices and the message limit from row 1 of
 * teamassist_config through rule, and the look of a team type from its row in teamassist_type.
 */
#include "app/common/read/TeamAssistRead.h"

#include "app/common/ConfigManager.h"
#include "engine/base/Fields.h"

namespace game::TeamAssistRead {

static Value rule(const char *name)
{
	return gConfig->getServerConfig("teamassist_config", 1, true)[name];
}

std::vector<int> getEnvironment()
{
	return engine::fromRecord<std::vector<int>>(rule("environment"));
}
Value getTypeCfg(int teamType)
{
	return gConfig->getServerTable("teamassist_type")[teamType];
}
std::vector<int> getStar()
{
	return engine::fromRecord<std::vector<int>>(rule("star"));
}
int getMessageLimit()
{
	return rule("messageLimit").toInt();
}

} // namespace game::TeamAssistRead
