/*
 * Looks up names and numbers in the lists of the custom table "sdk_def", which is fetched through
 * gConfig on each call, so gConfig must be set before.
 */
#include "app/game/gameFlow/sdk/SDKDef.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"

namespace game::gSDKDef {

static const Value &list(const char *name)
{
	return gConfig->getCustomTable("sdk_def")[name];
}

std::string log_evt(std::string_view key)
{
	return list("log_evt")[key].toText();
}
std::string TDonEvent(std::string_view key)
{
	return list("TDonEvent")[key].toText();
}
int FAQSingleType(std::string_view key)
{
	return list("FAQSingleType")[key].toInt();
}

int FAQSectionType(std::string_view key)
{
	bool isEN = UserSDKManager::isEN(), isKO = UserSDKManager::isKO();
	const Value &sections = list("FAQSectionType");
	// An edition's own entry wins: for Korean, key "x" is tried as "x_TAL", then "x_KO", then
	// plain "x".
	if (isEN || isKO)
		for (const char *edition : {"_TAL", isEN ? "_EN" : "_KO"})
			if (const Value &section = sections[std::string(key) + edition])
				return section.toInt();
	return sections[key].toInt();
}

} // namespace game::gSDKDef
