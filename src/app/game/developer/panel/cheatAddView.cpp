#include "app/common/Cd/LiveText.h"
#include "app/common/ConfigManager.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/gameDefines.h"
#include "app/constdef/svrlist.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/RemoteConsole.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/consoleClient.h"
#include "app/game/developer/panel/testBuilds.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/debug/DebugGui.h"
#include "engine/files/Codes.h"
#include "engine/net/UdpSocket.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

#include <imgui/imgui.h>

namespace game::developer {

namespace {

// What concerns the client's surroundings: the server's clock, test builds, the console, the device's own address.
class cheatAddView : public cheatTabView {
public:
	explicit cheatAddView(Node &area) : cheatTabView(area)
	{
		child<Label>("labClock")->as<LiveText>()->show([] { return hasCtrl<TimeCtrl>() ? clockText() : std::string("-"); });
		on("btnSetTime", [this] { onSetServerTime(); });
		fillBoxes();
		on("btnUpdatePersonal", [this] {
			testBuilds::fetch("http://" + typed("boxPersonalHost") + ":9981/user_src/" + chosen("dropPersonal") + ".zip",
							  gReplaceType::person);
		});
		on("btnClearPersonal", [] { testBuilds::clear(gReplaceType::person); });
		on("btnUpdateTest", [this] {
			testBuilds::fetch("http://" + typed("boxTestHost") + ":9081/" + typed("boxTestPath") + ".zip", gReplaceType::version);
		});
		auto ban = child<Button>("btnBanUpdate");
		ban->setTitleText(banTitle());
		on("btnBanUpdate", [ban] {
			Switch setting = ofSetting(testBuilds::banned);
			setting.set(!setting.get());
			ban->setTitleText(banTitle());
		});
		on("btnCustomUpdate",
		   [this] { testBuilds::updateTo(std::string(withoutBlanks(typed("boxVersion"))), chosen("dropPlatform")); });
		on("btnConsole", ZadaDOpenConsole);
		on("btnConsoleClient", [] { consoleClient::connect(); });
		on("btnAddress", [this] { updateAddrinfo(); });
		updateAddrinfo();
	}

private:
	void on(const char *button, std::function<void()> act) { child<Button>(button)->setClickCallback(std::move(act)); }
	std::string typed(const char *box) const { return child<EditBox>(box)->getString(); }
	std::string chosen(const char *box) const { return child(box)->as<commonDropDownBox>()->getSelectTag().toText(); }
	static std::string banTitle() { return ofSetting(testBuilds::banned).get() ? "正常热更新(禁止)" : "正常热更新(允许)"; }

	static std::string clockText() // a week begins on Monday
	{
		int64_t now = ctrl<TimeCtrl>().getServerTime();
		int weekday = (dateOf(now, true).wday + 5) % 7 + 1;
		return formatDate("%Y-%m-%d %H:%M:%S", now, true) + " 周" + std::to_string(weekday);
	}

	void onSetServerTime() // by so much; what is no number counts 0
	{
		constexpr double century = 100 * 365.0 * 86400; // no calendar goes farther
		double offset = 0;
		for (auto [box, seconds] : {std::pair("boxDays", 86400), {"boxHours", 3600}, {"boxMinutes", 60}, {"boxSeconds", 1}})
			offset += Value(typed(box)).toReal() * seconds;
		if (!(offset >= 1 && offset <= century))
			ZadaDShowMsgTip("输入有效时间");
		else if (hasCtrl<PlayerCheatCtr>())
			ctrl<PlayerCheatCtr>().reqUpServerTime(int64_t(offset));
	}

	void fillBoxes()
	{
		using Entries = std::vector<commonDropDownBox::Entry>;
		auto fill = [this](const char *name, const Entries &entries, std::function<void(const Value &tag)> chosen = {}) {
			child(name)->as<commonDropDownBox>()->initData(entries, std::move(chosen));
		};
		Entries people, hosts, paths;
		for (const Value &name : gConfig->getClientTable("developer_values")["people"].items())
			people.push_back({name, name});
		for (const Value &host : gSvrlist::getIPConfig().items())
			hosts.push_back({host["name"], host["ip"]});
		for (const char *path : gSvrlist::path)
			paths.push_back({path, path});
		fill("dropPersonal", people);
		fill("dropHost", hosts, [this](const Value &ip) { child<EditBox>("boxTestHost")->setString(ip.toText()); });
		fill("dropPath", paths, [this](const Value &path) { child<EditBox>("boxTestPath")->setString(path.toText()); });
		fill("dropPlatform", {{"android", "android"}, {"ios", "ios"}});
		child<EditBox>("boxPersonalHost")->setString(developerValue("personalHost"));
		child<EditBox>("boxTestHost")->setString(hosts.front().tag.toText());
		child<EditBox>("boxTestPath")->setString(paths.front().tag.toText());
	}

	// Which of the device's addresses leads outside, in a window that can be moved.
	void updateAddrinfo()
	{
		engine::UdpSocket socket;
		std::string address = socket && socket.connect(developerValue("outerAddress"), 80) ? socket.address() : "-";
		addDebugWindow(*this, "IPAddressInfos", [this, address, family = std::string(socket.family())] {
			if (!node.isShown()) // another tab is
				return;
			bool isOpen = true;
			ImGui::SetNextWindowPos({330, 510}, ImGuiCond_FirstUseEver); // where no control lies below it
			ImGui::SetNextWindowSize({290, 90}, ImGuiCond_FirstUseEver);
			if (ImGui::Begin("IP地址信息###IPAddressInfos", &isOpen))
				ImGui::Text("addr: %s\nfamily: %s", address.c_str(), family.c_str());
			ImGui::End();
			if (!isOpen)
				removeDebugWindow("IPAddressInfos");
		});
	}
};

const CheatTab<cheatAddView> tab{3, "调试", "nodeAdd"};

} // namespace

} // namespace game::developer
