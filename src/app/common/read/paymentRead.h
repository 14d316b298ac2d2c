#pragma once

#include "engine/base/Value.h"

// What is paid in a store, by payment_config.
namespace game::paymentRead {

Value getCfg(int64_t paymentID);             // {price in hundredths, productID}
Value getCfgs();                             // all, by payment
std::string getProductID(int64_t paymentID); // the store's name of it; "" for an unknown one
std::vector<std::string> getProductIDList(); // of all

} // namespace game::paymentRead
