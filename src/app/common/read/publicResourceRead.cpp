#include "app/common/read/publicResourceRead.h"

#include "app/common/ConfigManager.h"

namespace game::publicResourceRead {

std::string getResourceIcon(int64_t id) { return gConfig->getClientTable("resource_icon")[Value(id)]["icon"].toText(); }

} // namespace game::publicResourceRead
