/*
 * Turns each client table of servers into a new list whose rows know their place.
 */
#include "app/constdef/svrlist.h"

#include "app/common/ConfigManager.h"

namespace game::gSvrlist {

static Value numbered(const char *table)
{
	Value list = Value::list();
	for (Value row : gConfig->getClientTable(table).items()) {
		// A copy, so that the index isn't written into the configuration's own row.
		row = row.clone();
		// The size before the push: the first row gets 0 + 1 = 1.
		row.set("index", list.size() + 1);
		list.push(row);
	}
	return list;
}

Value getServerConfig()
{
	return numbered("ip_config_server");
}

Value getIPConfig()
{
	return numbered("ip_config_client");
}

Value reserveIpConfig()
{
	return numbered("ip_config_reserve");
}

Value pwIpConfig()
{
	return numbered("ip_config_pw");
}

} // namespace game::gSvrlist
