/*
 * Reads rows of public_resource and derives the name of a resource's frame.
 */
#include "app/common/read/publicResourceRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game::publicResourceRead {

Value getResourceCfg(int64_t id)
{
	return gConfig->getClientTable("public_resource")[Value(id)];
}
std::string getResourceIcon(int64_t id)
{
	return getResourceCfg(id)["icon"].toText();
}

// The rarity is held between 1 and 6: 0 gives frame_item_01, and 9 gives frame_item_06.
std::string getResourceFrame(int64_t id)
{
	return "frame_item_0" + std::to_string(std::clamp(getResourceCfg(id)["rarity"].toInt(), 1, 6));
}

} // namespace game::publicResourceRead
