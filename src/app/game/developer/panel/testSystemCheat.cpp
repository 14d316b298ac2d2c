/*
 * Sends a command with its arguments to the server, both taken from two text fields. The buttons
 * made from quickCommands() only fill these fields, with the arguments that
 * PlayerCheatRead::getArgs() gives for the command, so they can still be changed before btnDefine
 * sends them. A quick entry without a command shows the server's time instead.
 */
#include "app/common/developer.h"
#include "app/common/ui/basePanel.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/cheatCommands.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/TableText.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// The console: a command for the server with its arguments, typed or chosen among ready ones.
namespace game::developer {

namespace {

class cheatBtnListItem : public View {
public:
	using Record = CheatButton;
	explicit cheatBtnListItem(Node &on) : View(on)
	{
		// The row's node is itself the button, so the layout node Button_common has to be one for
		// this cast to hold.
		auto &button = static_cast<Button &>(on);
		button.passDrags();
	}
	void init(const CheatButton &entry, int)
	{
		auto &button = static_cast<Button &>(node);
		button.setTitleText(entry.btnName);
		// The button is captured by reference, which holds because the callback belongs to that
		// same button. An entry without a handle gives a button that does nothing.
		button.setClickCallback([&button, handle = entry.handle] {
			if (handle)
				handle(button);
		});
	}
};

class testSystemCheat : public basePanel {
public:
	explicit testSystemCheat(Node &layout) : basePanel(layout)
	{
		setHaveTextField(true);
		inputArgs->setMaxLength(TextField::unlimited);
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		child<Button>("btnDefine")->setClickCallback([this] { onDefineClick(); });
		child<Button>("btnCmd")->setClickCallback([this] { onRefreshArgs(); });
		std::vector<CheatButton> buttons;
		for (const QuickCommand &quick : quickCommands())
			buttons.push_back({quick.title, [this, cmd = std::string(quick.cmd)](Button &) {
								   // An empty cmd marks the entry for the time; the others name a
								   // command.
								   cmd.empty() ? btnShowCurrentTime() : btnQuickCmdClick(cmd);
							   }});
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<cheatBtnListItem>(child("Button_common"), std::move(buttons)),
							   {.columns = 3, .cellSize = Size{200, 60}});
	}

private:
	void onDefineClick()
	{
		std::string cmd = inputCmd->getString(), typed = inputArgs->getString(), problem;
		if (cmd.empty()) {
			ZadaDShowMsgTip("cmd不能为空");
			return;
		}
		// An empty field is read as {}, so a command without arguments needs no braces typed.
		Value args = readArguments(typed.empty() ? "{}" : typed, &problem);
		if (args)
			sendCommand(cmd, args);
		else
			ZadaDShowMsgTip("args: " + problem);
	}

	void btnQuickCmdClick(const std::string &cmd)
	{
		inputCmd->setString(cmd);
		onRefreshArgs(cmd);
	}
	void onRefreshArgs(const std::string &cmd = {}) { inputArgs->setString(PlayerCheatRead::getArgs(cmd)); }

	// Puts the time into both fields, as a number and as a date, and flips a flag. The flag lives
	// in gGlobalVal and not in the panel, so it outlasts the panel.
	void btnShowCurrentTime()
	{
		int64_t now = ctrl<TimeCtrl>().getServerTime();
		inputCmd->setString(std::to_string(now));
		inputArgs->setString(dateText(now));
		bool isOn = !gGlobalVal->gCheatFlag["isShowTime"].toBool();
		gGlobalVal->gCheatFlag.set("isShowTime", isOn);
		ZadaDShowMsgTip(isOn ? "显示当前时间已开启" : "显示当前时间已关闭");
	}

	Ref<EditBox> inputCmd = child<EditBox>("inputCmd"), inputArgs = child<EditBox>("inputArgs");
};

const Screen<testSystemCheat> testSystemCheatScreen{"testSystemCheat"};

} // namespace

} // namespace game::developer
