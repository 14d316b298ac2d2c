/*
 * Puts a floating strip of developer buttons on the running scene, or takes it off again, by
 * switchStrip(). Attaching the cheatOffHand view to the loaded layout fills a two-column list, in
 * which each CheatButton becomes a stripCell. The buttons act on the game flow, the login, the job
 * system or the strip's own timer. That timer is scheduled on the strip's node, and timer_ holds
 * its handle.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/entrance.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Layouts.h"
#include "engine/net/JobSystem.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game::developer {

namespace {

class stripCell : public View {
public:
	using Record = CheatButton;
	using View::View;
	void init(const CheatButton &entry, int)
	{
		auto &button = static_cast<Button &>(node);
		button.setTitleText(entry.btnName);
		button.setCheckReconnect(false); // also while the link is down
		button.setMovableClickDisabled(true);
		// The handle is copied, so the callback doesn't depend on the record. It is given the
		// button, so that an action can change its own title.
		button.setClickCallback([&button, handle = entry.handle] { handle(button); });
	}
};

// A strip over all screens with what one needs again and again while trying links and logins. What it has started ends with it.
class cheatOffHand : public View {
public:
	explicit cheatOffHand(Node &layout) : View(layout)
	{
		auto btnSwitch = child<Button>("btnSwitch");
		btnSwitch->setCheckReconnect(false);
		btnSwitch->setClickCallback([this] { open(!isOpen_); });
		std::vector<CheatButton> buttons{{"断线重连", does([] { g_gameFlow->debugDisconnect(); })},
										 {"定时发送请求", does([this] { grant(); })},
										 {"停止定时器", does([this] { node.unschedule(std::exchange(timer_, 0)); })},
										 {"修改服务器IP", does(changeServer)},
										 {"重新登录", does(logInAgain)},
										 {"pex重启", does([] { jobs().launchReloadPex(); })}};
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<stripCell>(child("btnClick"), buttons), {.columns = 2});
		open(false);
	}

private:
	void open(bool opens)
	{
		isOpen_ = opens;
		child("nodeList")->setVisible(opens);
		child("arrowOpen")->setVisible(!opens);
		child("arrowClose")->setVisible(opens);
	}

	void grant() // five pieces of gold a second
	{
		// Without this, a second press would leave two timers running, ten pieces a second, and
		// the stop button would reach just the newer one.
		node.unschedule(timer_);
		timer_ = node.schedule(
			[](double) {
				if (hasCtrl<PlayerCheatCtr>())
					ctrl<PlayerCheatCtr>().requestOptionResource(ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 1);
			},
			0.2);
	}

	static void changeServer() // where the next login goes
	{
		if (!gGameFlowContext || !gGameFlowContext->gameLogin)
			return;
		// The clone carries over all entries of the login but the ip.
		Value info = gGameFlowContext->gameLogin->getLoginInfo().clone();
		info.set("ip", developerValue("otherServer"));
		gGameFlowContext->gameLogin->setLoginInfo(info);
	}

	bool isOpen_ = false;
	Scheduler::Handle timer_ = 0;
};

} // namespace

void switchStrip()
{
	constexpr const char *name = "cheatOffHand";
	constexpr int overAll = 9100;
	Node &scene = director().scene();
	// The name is the strip's whole state: a child found under it means that the strip is there
	// and has to go.
	if (Ref<Node> known = scene.childByName(name))
		return known->removeFromParent();
	Ref<Node> strip = loadLayout(name);
	scene.addChild(strip, overAll, name);
	strip->as<cheatOffHand>();
}

} // namespace game::developer
