/*
 * Reads the academy's numbers: the seats from the academy_lv row of the given level, the times and
 * the crystal price from row 1 of academy_variable through variable.
 */
#include "app/common/read/academyRead.h"

#include "app/common/ConfigManager.h"

namespace game::academyRead {

static Value variable(const char *name)
{
	return gConfig->getServerConfig("academy_variable", 1, true)[name];
}

int getPosLimit(int academyLv)
{
	return gConfig->getServerConfig("academy_lv", academyLv, true)["posLimit"].toInt();
}
int64_t getAcademyTime()
{
	return variable("academyTime").toWhole();
}
int64_t getConfigTourTime()
{
	return variable("configTourTime").toWhole();
}
int64_t getStudyHourNeed()
{
	return variable("studyHourNeed").toWhole();
}

} // namespace game::academyRead
