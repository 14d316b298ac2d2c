/*
 * Compares dotted versions part by part and reads one out of a manifest; what can't be compared or
 * read comes back as an empty optional.
 */
#include "app/game/gameFlow/update/versions.h"

#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"

#include <algorithm>

namespace game::versions {

std::optional<int> compare(std::string_view a, std::string_view b)
{
	if (std::count(a.begin(), a.end(), '.') != std::count(b.begin(), b.end(), '.'))
		return {};
	for (;;) {
		size_t endA = a.find('.'), endB = b.find('.');
		// As numbers, "1.9.001" is older than "1.11.001": 1 equals 1, then 9 < 11 gives -1. As
		// text it would be newer.
		int64_t partA = Value(a.substr(0, endA)).toWhole(), partB = Value(b.substr(0, endB)).toWhole();
		if (partA != partB)
			return partA < partB ? -1 : 1;
		// Both have equally many dots, so b ends here too.
		if (endA == a.npos)
			return 0;
		a.remove_prefix(endA + 1);
		b.remove_prefix(endB + 1);
	}
}

std::optional<std::string> read(const std::string &file)
{
	auto manifest = Json::decode(files().read(file));
	if (!manifest || !manifest.value["version"].isText())
		return {};
	return manifest.value["version"].toText();
}

std::string installedFile()
{
	return "version/" + gSDKMgr->getVersionShortName() + "/" + device().platform + "/version.manifest";
}

} // namespace game::versions
