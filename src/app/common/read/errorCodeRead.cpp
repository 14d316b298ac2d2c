/*
 * Looks up errors in the table error_code in both steps that a message needs: the code is turned
 * into the row's name, and the name into the id of a text. getTip chains both and translates the
 * result.
 */
#include "app/common/read/errorCodeRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"

namespace game::errorCodeRead {

std::string getCodeEnum(int code)
{
	// The search goes on after a hit, so that a second name with the same code is reported; the
	// first one found is still the answer.
	std::string found;
	for (auto [name, row] : gConfig->getClientTable("error_code").entries())
		if (row["code"] != code)
			continue;
		else if (found.empty())
			found = name.toText();
		else
			reportOnce("error code " + std::to_string(code),
					   "the errors " + found + " and " + name.toText() + " have the same code " + std::to_string(code));
	return found;
}

Value getcodeTxt(std::string_view enumName)
{
	return gConfig->getClientTable("error_code")[enumName]["text"];
}

std::string getTip(int code, bool showsCode)
{
	Value id = getcodeTxt(getCodeEnum(code));
	std::string text = id ? i18n(id) : "";
	// i18n may hand back the id itself, and a player must not read that. With showsCode, code 7
	// without a text still gives "(code:7)".
	if (text == id.toText()) // an id without a text
		text.clear();
	return showsCode ? text + "(code:" + std::to_string(code) + ")" : text;
}

} // namespace game::errorCodeRead
