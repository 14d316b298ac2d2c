#include "app/common/read/errorCodeRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"

namespace game::errorCodeRead {

std::string getCodeEnum(int code)
{
	for (auto [name, row] : gConfig->getClientTable("error_code").entries())
		if (row["code"] == code)
			return name.toText();
	return "";
}

Value getcodeTxt(std::string_view enumName)
{
	return gConfig->getClientTable("error_code")[enumName]["text"];
}

std::string getTip(int code, bool showsCode)
{
	Value id = getcodeTxt(getCodeEnum(code));
	std::string text = id ? i18n(id) : "";
	if (text == id.toText()) // an id without a text
		text.clear();
	return showsCode ? text + "(code:" + std::to_string(code) + ")" : text;
}

} // namespace game::errorCodeRead
