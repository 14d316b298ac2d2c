/*
 * Opens the developers' panel by Ctrl+D or by a small button on the scene. enter() sets up both,
 * and both end in open(), which first stops a running guide. On a desktop the panel then appears
 * at once; elsewhere cheatCheckCodeView stands before it and runs the callback from open() when
 * the typed code fits.
 */
#include "app/game/developer/panel/entrance.h"

#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/util/util.h"
#include "app/game/developer/panel/testBuilds.h"
#include "app/game/developer/phone/PlayedPhone.h"
#include "app/game/gameFlow/GameGuide.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Alignment.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

// Asks for the access code before it does what its opener wants. Without a code in the settings it lets nobody in.
class cheatCheckCodeView : public touchPanel {
public:
	struct Args {
		std::function<void()> callback;
	};

	explicit cheatCheckCodeView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnDetermine")->setClickCallback([this] { onDetermineClick(); });
	}
	void onInit(const Args &args)
	{
		callback_ = args.callback;
		editBoxCheckCode->setString("");
	}

private:
	void onDetermineClick()
	{
		std::string typed = editBoxCheckCode->getString(),
					code = localSettings().getItem("System:CheatAccessCode-string").toText();
		// Blanks at both ends don't count: " 1234 " gives from = 1 and to = 4, so the four
		// characters between are compared. Nothing but blanks brings a tip, while a wrong code
		// leaves the box open without a word.
		auto from = typed.find_first_not_of(" \t\r\n"), to = typed.find_last_not_of(" \t\r\n");
		if (from == typed.npos)
			ZadaDShowMsgTip(i18nt(700011));
		else if (typed.substr(from, to - from + 1) == code && callback_)
			callback_();
	}

	Ref<EditBox> editBoxCheckCode = child<EditBox>("editBoxCheckCode");
	std::function<void()> callback_;
};

const Screen<cheatCheckCodeView> cheatCheckCodeViewScreen{"cheatCheckCodeView"};

void open()
{
	if (gGameGuide) { // they would lie over it
		gGameGuide->stopGuide();
		gGameGuide->stop("play_plot");
	}
	if (device().isDesktop()) {
		gUIMgr->show("cheatView");
		return;
	}
	// The box doesn't close itself, so the callback closes it by name before the panel comes.
	gUIMgr->showBox<cheatCheckCodeView>({.callback = [] {
		gUIMgr->closeByName("cheatCheckCodeView");
		gUIMgr->show("cheatView");
	}});
}

} // namespace

void enter(Node &scene)
{
	testBuilds::use();
	constexpr int overAll = 9000; // but not over what shows that the game waits
	director().touches().listenKeys(scene, [](const KeyEvent &key) {
		if (key.pressed && key.control && key.code == 'd')
			open();
		// Ctrl+D counts as taken when pressed and when released, though open() runs just for the
		// press. Other keys are left to PlayedPhone.
		return (key.control && key.code == 'd') || PlayedPhone::takesKey(key);
	});
	// The setting decides about the button alone. The keys are already listened to by now and must
	// stay above this return.
	if (!localSettings().getItem("System:CheatViewFlag-bool").toBool())
		return;
	auto button = make<Button>("btn_blue");
	button->setContentSize(56, 56);
	button->setTitleText("GM");
	button->setOpacity(150);
	button->setCheckReconnect(false);
	button->setClickCallback(open);
	scene.addChild(button, overAll, "btnCheatView");
	Alignment edge;
	edge.x.to = edge.y.to = Alignment::To::anchor;
	edge.x.low = {30, false};
	edge.y.low = {0.62, true};
	button->as<Aligned>()->set(edge);
}

} // namespace game::developer
