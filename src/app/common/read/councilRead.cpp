/*
 * Reads the council's posts from council_position, one by ID or all together.
 */
#include "app/common/read/councilRead.h"

#include "app/common/ConfigManager.h"

namespace game::councilRead {

Value getPositionCfgForId(int postId)
{
	return gConfig->getServerConfig("council_position", postId, true);
}
Value getPositionCfg()
{
	return gConfig->getServerTable("council_position");
}

int64_t getMaxLevelKnowledgeNeed()
{
	// Searches all rows, so their order doesn't matter; without rows it is 0.
	int64_t most = 0;
	for (const Value &row : getPositionCfg().items())
		most = std::max(most, row["knowledgeNeed"].toWhole());
	return most;
}

} // namespace game::councilRead
