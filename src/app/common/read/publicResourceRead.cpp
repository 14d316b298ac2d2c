#include "app/common/read/publicResourceRead.h"

#include "app/common/ConfigManager.h"

namespace game::publicResourceRead {

Value getResourceCfg(int64_t id) { return gConfig->getClientTable("public_resource")[Value(id)]; }
std::string getResourceIcon(int64_t id) { return getResourceCfg(id)["icon"].toText(); }

} // namespace game::publicResourceRead
