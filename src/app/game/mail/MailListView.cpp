#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/labelDecorations.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/ButtonGroup.h"

#include <algorithm>

namespace game {

namespace {

// A letter in the list: its title, and what it holds or else how it begins. A tap opens it, its button claims what is in it.
class mailRow : public View {
public:
	using Record = MailCtrl::Mail;
	explicit mailRow(Node &row) : View(row)
	{
		auto group = make<ButtonGroup>();
		for (const char *name : {"btnRead", "btnTake"}) {
			child<Button>(name)->passDrags();
			child<Button>(name)->setButtonGroup(group);
		}
		child<Button>("btnRead")->setClickCallback([this] { gUIMgr->showBox("MailReadView", Value::table({{"id", id_}})); });
		child<Button>("btnTake")->setClickCallback([this] { ctrl<MailCtrl>().reqReward(id_); });
		child<Label>("labText")->as<LabelOmission>(); // of its first line
	}
	void init(const MailCtrl::Mail &mail, int)
	{
		constexpr size_t shownThings = 3;
		id_ = mail.id;
		auto things = resItemFactory::thingsOf(mail.reward);
		things.resize(mail.holdsSomething() ? std::min(things.size(), shownThings) : 0);
		setLocalString(child<Label>("labTitle"), mail.getTitle());
		setLocalString(child<Label>("labText"), mail.getText());
		child("labText")->setVisible(things.empty());
		resItemFactory::createItemsWithParam(
			{.resCfgs = things, .parent = child("rowThings"), .scale = 0.6, .isShowDesc = false});
		child<Label>("labTime")->as<LiveText>()->show([time = mail.sendTime] {
			return Value(TimeTools::GetRemainTimeAgoStr(double(ctrl<TimeCtrl>().getServerTime() - time)));
		});
		child("imgNew")->setVisible(!mail.isRead || mail.holdsSomething());
		child("btnTake")->setVisible(mail.holdsSomething());
	}

private:
	std::string id_;
};

} // namespace

// The player's letters, the newest first.
class MailListView : public topBarPanel {
public:
	explicit MailListView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100610));
		child<Button>("btnAll")->setClickCallback([] { ctrl<MailCtrl>().reqRewardAll(); });
		child<Button>("btnDelete")->setClickCallback([] { ctrl<MailCtrl>().reqDelete(); });
	}
	void onInit() { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_SERVER_MAIL_DATA", [this] { show(); });
	}
	void onRestore() override { show(); }
	void show()
	{
		auto mails = ctrl<MailCtrl>().getMails();
		auto offer = [&](const char *button, auto isFor) {
			child<Button>(button)->setEnabled(std::ranges::any_of(mails, isFor));
			child(button)->setVisible(!mails.empty());
		};
		offer("btnAll", [](const MailCtrl::Mail &mail) { return mail.holdsSomething(); });
		offer("btnDelete", [](const MailCtrl::Mail &mail) { return mail.isRead && !mail.holdsSomething(); });
		child("labNone")->setVisible(mails.empty());
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<mailRow>(child("itemMail"), std::move(mails)));
	}
};

const Screen<MailListView> mailListViewScreen{"MailListView"};

} // namespace game
