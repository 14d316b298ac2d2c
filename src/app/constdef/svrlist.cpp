#include "app/constdef/svrlist.h"

#include "app/common/ConfigManager.h"

namespace game::gSvrlist {

static engine::Value numbered(const char *table)
{
	engine::Value list = engine::Value::list();
	for (engine::Value row : gConfig->getClientTable(table).items()) {
		row = row.clone();
		row.set("index", list.size() + 1);
		list.push(row);
	}
	return list;
}

engine::Value getServerConfig()
{
	return numbered("ip_config_server");
}

engine::Value getIPConfig()
{
	return numbered("ip_config_client");
}

} // namespace game::gSvrlist
