#include "app/common/read/ResourceHelper.h"

#include "app/common/read/heroRead.h"
#include "app/common/read/publicResourceRead.h"
#include "server/ServerEnum.h"

namespace game::ResourceHelper {

std::string GetResourceImg(const ItemInfo &thing)
{
	if (thing.type == ResourceTypeEnum::HERO)
		return heroRead::getHeroHeadL(static_cast<int>(thing.id));
	std::string icon = publicResourceRead::getResourceIcon(thing.id);
	return icon.empty() ? "icon_item_" + std::to_string(thing.id) : icon;
}

} // namespace game::ResourceHelper
