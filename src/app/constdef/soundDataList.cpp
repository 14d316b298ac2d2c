#include "app/constdef/soundDataList.h"

#include "app/common/ConfigManager.h"

namespace game {

std::string gSoundDataList(std::string_view category, const Value &index)
{
	return gConfig->getCustomTable("soundDataList")[category][index.toText()].toText();
}

} // namespace game
