/*
 * Shows in one text when each local reminder would go off, first the numbered ones of NotifyMgr,
 * then those of noticeSchedule. The buttons for quiet hours store the settings first and then call
 * show(), which works everything out anew; sending hands the second group to the phone and leaves
 * the text as it is.
 */
#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/diagnostics/noticeSchedule.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "app/game/gameFlow/sdk/noticeModule.h"
#include "engine/files/localSettingRead.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

// Of what a phone would remind the player if he left the game now, and when: also with hours in which he wants to be left alone.
class testNoticeView : public TextPanel {
public:
	explicit testNoticeView(Node &layout) : TextPanel(layout)
	{
		setHaveTextField(true);
		on("btnQuiet", [this] { setQuiet(true); });
		on("btnAlways", [this] { setQuiet(false); });
		on("btnSend", [] {
			noticeSchedule::addNotice();
			ZadaDShowMsgTip("完成");
		});
		show();
	}

private:
	void setQuiet(bool isQuiet)
	{
		constexpr const char *name = "System:GameMessageView:NoDisturb";
		localSettings().setItem(std::string(name) + "-bool", isQuiet);
		// Both hours are stored whichever button was tapped, so switching quiet off also takes
		// over what the fields hold.
		for (auto [box, part] : {std::pair("boxStart", "Start-integer"), {"boxEnd", "End-integer"}})
			localSettings().setItem(std::string(name) + part, timeOf({.hour = Value(child<EditBox>(box)->getString()).toInt()}));
		show();
	}

	void show()
	{
		int64_t now = serviceFunctions::systemTime();
		std::string text;
		for (auto [name, id] : membersOf<LocalNotifyDefine>()) {
			// moved is the delay after the check for quiet hours: with now at 1000, a delay of 60
			// and moved at 3600, the line shows the times 1060 and 4600. Without a shift the
			// second one is left out.
			double delay = ctrl<NotifyMgr>().getFireTime(id), moved = NoticeModule::checkTime(delay, now);
			text += std::string(name) + "\n    " + (delay > 0 ? ZadaDConvertFormatTime(now + int64_t(delay)) : "-") +
					(moved != delay ? "  ->  " + ZadaDConvertFormatTime(now + int64_t(moved)) : "") + "\n";
		}
		now = serviceFunctions::deviceTime(); // by which these are worked out
		text += "\n--- addNotice\n\n";
		for (const noticeSchedule::Notice &notice : noticeSchedule::notices()) {
			text += std::string(notice.key) +
					(noticeSchedule::isOn(notice) ? "" : "  (off: " + std::string(notice.setting) + ")") + "\n    " + notice.text;
			// Worked out for a notice that is off as well, unlike in addNotice(), so that one sees
			// when it would come.
			std::vector<double> delays = notice.delays();
			for (double delay : delays)
				text += "\n    " + ZadaDConvertFormatTime(now + int64_t(delay));
			text += delays.empty() ? "\n    -\n" : "\n";
		}
		showText(text);
	}
};
const Screen<testNoticeView> testNoticeViewScreen{"testNoticeView"};

} // namespace

} // namespace game::developer
