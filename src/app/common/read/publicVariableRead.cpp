/*
 * The shared rules all sit in row 1 of public_variable; the narrower functions pick single fields
 * out of it.
 */
#include "app/common/read/publicVariableRead.h"

#include "app/common/ConfigManager.h"

namespace game::publicVariableRead {

Value getPublicVariable()
{
	return gConfig->getServerConfig("public_variable", 1);
}
Value getPurchasePopUp()
{
	return getPublicVariable()["purchasePopUp"];
}
int getCdInitPVP()
{
	return getPublicVariable()["cdInitPVP"].toInt();
}

} // namespace game::publicVariableRead
