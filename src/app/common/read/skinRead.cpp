/*
 * Finds rows of the table decorate by their id and picks single columns from them.
 */
#include "app/common/read/skinRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

namespace game::skinRead {

Value getDecorate(int64_t decorationID)
{
	return gConfig->getServerTable("decorate")[Value(decorationID)];
}

Value getSkinCfg(int skinType, int64_t lookID)
{
	Value row = getDecorate(lookID);
	// A look shares its id with the first decoration that brings it, so a later one, whose lookID
	// differs from its own id, is refused here.
	return row["type"] == skinType && row["lookID"] == lookID ? row : Value();
}

int64_t getLookID(int64_t decorationID)
{
	return getDecorate(decorationID)["lookID"].toWhole();
}

int getAvatar(int64_t lookID, int sex)
{
	Value row = getDecorate(lookID);
	// A list of avatars by sex goes before the single one, which ignores the sex.
	return row["avatars"] ? row["avatars"].at(sex).toInt() : row["avatar"].toInt();
}

int getSkinTypeForDecorateID(int64_t decorationID)
{
	return getDecorate(decorationID)["type"].toInt();
}

Value getItemShowTimeDesc(int64_t decorationID)
{
	Value days = getDecorate(decorationID)["limitTime"];
	return days ? i18nt("thing_days", {{"day", days}}) : Value();
}

} // namespace game::skinRead
