/*
 * Looks up section_boss rows by stage id and reads the warning flag, where any number but 0 means
 * yes.
 */
#include "app/common/read/mainSectionBossRead.h"

#include "app/common/ConfigManager.h"

namespace game::mainSectionBossRead {

Value getCfg(int sectionID)
{
	return gConfig->getServerConfig("section_boss", sectionID, true);
}
bool isWarnAutoShow(int sectionID)
{
	return getCfg(sectionID)["isWarnAutoShow"].toInt() != 0;
}

} // namespace game::mainSectionBossRead
