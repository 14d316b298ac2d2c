/*
 * Two converters share one panel, and each writes its result into a label. One reads six date
 * boxes, the other a single box of seconds, and the copy buttons take whatever the labels show at
 * that moment, so a conversion has to come first.
 */
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

#include <ctime>

namespace game::developer {

namespace {

// Turns a date into seconds since 1970 and back, in the time zone of this device.
class testConvertTime : public touchPanel {
public:
	explicit testConvertTime(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnTime")->setClickCallback([this] { child<Label>("labTime")->setString(std::to_string(seconds())); });
		child<Button>("btnDate")->setClickCallback([this] { showDate(); });
		for (auto [button, label] : {std::pair("btnCopyTime", "labTime"), {"btnCopyDate", "labDate"}})
			child<Button>(button)->setClickCallback([this, label = label] {
				ZadaDCopyText(child<Label>(label)->getString());
				ZadaDShowMsgTip("复制成功");
			});
	}

private:
	// The second argument stands in where the box holds no number. A form left empty thus means
	// midnight on 1 January 2000.
	int typed(const char *box, int otherwise) { return Value(child<EditBox>(box)->getString()).toInt(otherwise); }

	int64_t seconds() // months and days beyond their range run over into the next year or month
	{
		std::tm date{};
		// std::tm counts years from 1900 and months from 0, so March 2024 becomes 124 and 2.
		date.tm_year = typed("inputYear", 2000) - 1900;
		date.tm_mon = typed("inputMonth", 1) - 1;
		date.tm_mday = typed("inputDay", 1);
		date.tm_hour = typed("inputHour", 0);
		date.tm_min = typed("inputMin", 0);
		date.tm_sec = typed("inputSec", 0);
		// A negative value lets mktime work out whether summer time applies on that date. With 0,
		// summer dates could come out an hour off.
		date.tm_isdst = -1;
		return std::mktime(&date);
	}

	void showDate()
	{
		std::string text = child<EditBox>("inputTime")->getString();
		if (text.empty())
			ZadaDShowMsgTip("请输入");
		else
			child<Label>("labDate")->setString(ZadaDConvertFormatTime(Value(text).toWhole()));
	}
};

const Screen<testConvertTime> testConvertTimeScreen{"testConvertTime"};

} // namespace

} // namespace game::developer
