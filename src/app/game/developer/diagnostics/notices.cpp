#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/developer/diagnostics/TextPanel.h"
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
		show();
	}

private:
	void setQuiet(bool isQuiet)
	{
		constexpr const char *name = "System:GameMessageView:NoDisturb";
		localSettings().setItem(std::string(name) + "-bool", isQuiet);
		for (auto [box, part] : {std::pair("boxStart", "Start-integer"), {"boxEnd", "End-integer"}})
			localSettings().setItem(std::string(name) + part, timeOf({.hour = Value(child<EditBox>(box)->getString()).toInt()}));
		show();
	}

	void show()
	{
		int64_t now = serviceFunctions::systemTime();
		std::string text;
		for (auto [name, id] : membersOf<LocalNotifyDefine>()) {
			double delay = ctrl<NotifyMgr>().getFireTime(id), moved = NoticeModule::checkTime(delay, now);
			text += std::string(name) + "\n    " + (delay > 0 ? ZadaDConvertFormatTime(now + int64_t(delay)) : "-") +
					(moved != delay ? "  ->  " + ZadaDConvertFormatTime(now + int64_t(moved)) : "") + "\n";
		}
		showText(text);
	}
};
const Screen<testNoticeView> screen{"testNoticeView"};

} // namespace

} // namespace game::developer
