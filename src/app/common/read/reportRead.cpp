/*
 * Reads the throne hall's settings, its events and their visitors; a visitor is found in
 * visit_character through the event's showID.
 */
#include "app/common/read/reportRead.h"

#include "app/common/ConfigManager.h"

namespace game::reportRead {

Value getConfigCfg()
{
	return gConfig->getServerTable("report_config")[1];
}
Value getEventCfg(int64_t eventID)
{
	return gConfig->getServerTable("report_event")[eventID];
}
Value getEventPerson(int64_t eventID)
{
	return gConfig->getServerTable("visit_character")[getEventCfg(eventID)["showID"]];
}

} // namespace game::reportRead
