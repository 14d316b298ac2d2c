#include "app/game/gameFlow/SvrConfig.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

namespace game {

ServerConfig *gSvrConfig = nullptr;

ServerConfig ServerConfig::load()
{
	constexpr const char *file = "settings/server.json";
	auto read = Json::decode(files().read(file));
	if (!read)
		reportTrouble(std::string(file) + ": " + read.error);
	auto config = fromRecord<ServerConfig>(read.value);
	config.isUnreadable = !read.value.isTable();
	if (config.isUnreadable) // a kingdom of its own is still there
		config.ip.clear();
	return config;
}

void ServerConfig::chooseAddress()
{
	closeIpv6 = isReviewing;
	const std::string &address = isReviewing ? ipCfg.review_server : ipCfg.release_open;
	if (address.empty())
		return;
	ip = address;
	port = isReviewing ? reviewingLoginPort : loginPort;
}

} // namespace game
