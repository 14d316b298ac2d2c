#include "app/common/Cd/LiveText.h"
#include "app/common/ConfigManager.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/MailCtrl.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"

// The player's letters; a tap on one reads it, its button takes what is in it.
namespace game::developer {

namespace {

class mailRow : public View {
public:
	using Record = MailCtrl::Mail;
	explicit mailRow(Node &row) : View(row)
	{
		for (const char *name : {"btnRead", "btnTake"}) {
			child<Button>(name)->passDrags();
		}
	}
	void init(const MailCtrl::Mail &mail, int)
	{
		Value kind = gConfig->getServerConfigByKey("mail", "mailType", mail.mailType, true);
		setLocalString(child<Label>("labTitle"), i18nt(kind["mailTitle"]));
		setLocalString(child<Label>("labText"), i18nt(kind["mailText"]));
		child<Label>("labTime")->as<LiveText>()->show([time = mail.sendTime] {
			return Value(TimeTools::GetRemainTimeAgoStr(double(ctrl<TimeCtrl>().getServerTime() - time)));
		});
		child("imgNew")->setVisible(!mail.isRead);
		child("btnTake")->setVisible(!mail.reward.empty() && !mail.isTaken);
		child<Button>("btnRead")->setClickCallback([mail] {
			if (!mail.isRead)
				ctrl<MailCtrl>().reqRead(mail.id);
		});
		child<Button>("btnTake")->setClickCallback([id = mail.id] { ctrl<MailCtrl>().reqReward(id); });
	}
};

class MailListView : public testPanel {
public:
	explicit MailListView(Node &layout) : testPanel(layout)
	{
		listen("MESSAGE_SERVER_MAIL_DATA", [this](const Value &) { show(); });
		show();
	}
	void onRestore() override { show(); }

private:
	void show()
	{
		auto mails = ctrl<MailCtrl>().getMails();
		child("labNone")->setVisible(mails.empty());
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<mailRow>(child("itemMail"), std::move(mails)));
	}
};

const Screen<MailListView> mailListViewScreen{"MailListView"};

} // namespace

} // namespace game::developer
