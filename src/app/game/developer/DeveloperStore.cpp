/*
 * Registers handlers for the PayKit method names on the SDK bridge. Some calls get nothing but an
 * empty response; queries and purchases send their outcome through sdk.answer under the caller's
 * session, and return an empty response as well. Prices come from the payment table by way of
 * priceOf.
 */
#include "app/common/read/paymentRead.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"

#include <cstdio>

// A store for developers and tests: it has everything, and all is paid at once. Players' builds have none.
namespace game {

namespace {

using Response = ZVKPexToSDK::Response;

std::string priceOf(const std::string &productID)
{
	for (const Value &row : paymentRead::getCfgs().items())
		if (row["productID"] == productID) {
			char text[40];
			// The table's price is divided by 100, so 499 becomes "$4.99".
			std::snprintf(text, sizeof text, "$%.2f", row["price"].toReal() / 100);
			return text;
		}
	// A product without a row in the table gets an empty price, but it is still listed.
	return "";
}

void addStore(ZVKPexToSDK &sdk)
{
	for (const char *name :
		 {MethodName_PayKit_init, MethodName_PayKit_restoreTransaction, MethodName_PayKit_processReward,
		  MethodName_PayKit_requestBizInfo, MethodName_PayKit_onBizInfoResponse, MethodName_SDK_setGameReviewing})
		sdk.add(name, [](auto, auto &) { return Response(); });
	// These handlers hold sdk by reference, so it has to outlive them.
	for (const char *name : {MethodName_PayKit_requestProductList, MethodName_PayKit_requestSubscriptionList,
							 MethodName_PayKit_requestSubscriptionStatus})
		sdk.add(name, [&sdk](auto session, auto &args) {
			Value products = Value::list();
			for (const Value &id : args["productIds"].items())
				products.push(Value::table({{"productId", id}, {"displayPrice", priceOf(id.toText())}, {"currency", "USD"}}));
			sdk.answer(session, Value::table({{"isSuccess", true}, {"productList", products}}));
			return Response();
		});
	for (const char *name : {MethodName_PayKit_purchase, MethodName_PayKit_subscribe})
		sdk.add(name, [&sdk](auto session, auto &) {
			sdk.answer(session, Value::table({{"purchaseState", 0}, {"message", "paid"}}));
			return Response();
		});
}
const DesktopPart store{addStore};

} // namespace

} // namespace game
