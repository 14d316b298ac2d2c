#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/layout/Container.h"

namespace game {

// One letter: all that it says, what is in it, and how long it stays. Opening it is reading it.
class MailReadView : public touchPanel {
public:
	struct Args {
		std::string id;
		static Args from(const Value &data) { return {data["id"].toText()}; }
	};
	explicit MailReadView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnTake")->setClickCallback([this] { ctrl<MailCtrl>().reqReward(id_); });
		child<Button>("btnGo")->setClickCallback([this] {
			if (auto mail = ctrl<MailCtrl>().getMail(id_))
				ctrl<SystemJumpCtrl>().enterSystem(mail->getSystemID());
		});
	}
	void onInit(const Args &args)
	{
		id_ = args.id;
		if (auto mail = ctrl<MailCtrl>().getMail(id_); mail && !mail->isRead)
			ctrl<MailCtrl>().reqRead(id_);
		show();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_SERVER_MAIL_DATA", [this] { show(); });
	}
	void onRestore() override { show(); }
	void show()
	{
		auto mail = ctrl<MailCtrl>().getMail(id_);
		if (!mail) // its time is over, or somebody has taken it back
			return closePanel();
		setLocalString(child<Label>("txtTitle"), mail->getTitle());
		setLocalString(child<Label>("labText"), mail->getText());
		UIUtil::fitColumn(*child<ScrollView>("scrollText"), *child<Container>("columnText"));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(mail->reward),
											  .parent = child("rowThings"),
											  .scrollView = child<ScrollView>("scrollThings")});
		resItemFactory::markItems(*child("rowThings"), mail->isTaken ? resItemFactory::Mark::taken : resItemFactory::Mark::none);
		child("labEnd")->setVisible(mail->expireTime > 0);
		child<Label>("labEnd")->as<LiveText>()->show([end = mail->expireTime] {
			return i18nt("mail_ends", {{"time", ZadaDGetRemainTimeString(double(end - ctrl<TimeCtrl>().getServerTime()))}});
		});
		child("btnTake")->setVisible(mail->holdsSomething());
		child("btnGo")->setVisible(!mail->holdsSomething() && mail->getSystemID());
	}

	std::string id_;
};

const Screen<MailReadView> mailReadViewScreen{"MailReadView"};

} // namespace game
