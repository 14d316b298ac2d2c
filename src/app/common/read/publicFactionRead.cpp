/*
 * Takes a faction's landscape and name from the row that resourceRead has for it; the name goes
 * through i18nt before it is returned.
 */
#include "app/common/read/publicFactionRead.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"

namespace game::publicFactionRead {

std::string getBackgroundImage(int element)
{
	return resourceRead::getFrameCfgByFaction(element)["scene"].toText();
}
Value getFactionText(int element)
{
	return i18nt(resourceRead::getFrameCfgByFaction(element)["name"]);
}

} // namespace game::publicFactionRead
