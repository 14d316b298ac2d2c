#include "app/common/helpers/timeTexts.h"

#include "app/common/localized/i18n.h"

namespace game {

std::string ZadaDGetRemainTimeString(double seconds)
{
	auto left = static_cast<int64_t>(std::max(0.0, seconds));
	if (left <= 3600)
		return i18n(450051, Value::table({{"minute", left / 60}, {"sec", left % 60}}));
	if (left <= 86400)
		return i18n(450052, Value::table({{"hour", left / 3600}, {"minute", left % 3600 / 60}}));
	return i18n(450053, Value::table({{"day", left / 86400}, {"hour", left % 86400 / 3600}}));
}

} // namespace game
