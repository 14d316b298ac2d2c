/*
 * Reads payment_config by payment id, as a whole or row by row, and picks the product ids out of
 * it.
 */
#include "app/common/read/paymentRead.h"

#include "app/common/ConfigManager.h"

namespace game::paymentRead {

Value getCfg(int64_t paymentID)
{
	return gConfig->getServerConfig("payment_config", paymentID, true);
}
Value getCfgs()
{
	return gConfig->getServerTable("payment_config");
}
std::string getProductID(int64_t paymentID)
{
	return getCfg(paymentID)["productID"].toText();
}

// One entry for each row, so payments that share a product repeat its id.
std::vector<std::string> getProductIDList()
{
	std::vector<std::string> products;
	for (const Value &row : gConfig->getServerTable("payment_config").items())
		products.push_back(row["productID"].toText());
	return products;
}

} // namespace game::paymentRead
