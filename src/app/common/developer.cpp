/*
 * Puts developers' labels and buttons on the game's screens and passes their requests to the
 * tools. All access to these goes through one pointer, which the constructor of Tools sets. While
 * it is null, switches read false, nothing is shown or sent, and prepareBattle hands back gameCfg
 * as it came.
 */
#include "app/common/developer.h"

#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "engine/base/Format.h"
#include "engine/files/localSettingRead.h"
#include "engine/media/DeviceFacts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <chrono>

namespace game::developer {

namespace {

constexpr int overAll = 1000; // that the node shows
constexpr const char *labelName = "labDeveloper";

// Gives the pointer itself by reference, so the constructor can set it. Being local to the
// function, it is ready for a global Tools in whichever file.
const Tools *&tools() // set before main()
{
	static const Tools *these = nullptr;
	return these;
}

} // namespace

Tools::Tools(void (*request)(const std::string &, const Value &), void (*entrance)(Node &),
			 Value (*battle)(const Value &, const Value &))
	: cheat(request), enter(entrance), prepareBattle(battle)
{
	// Only the address is kept, so the object must last as long as anything here may be called.
	tools() = this;
}

bool isBuild()
{
	return tools();
}
bool canClearStages() // until it has been switched off or on, whoever has the panel's button on his screen can
{
	// A stored bool decides even when it is false; the panel's flag counts only when there is
	// none.
	Value own = localSettings().getItem("Game:onkeyBattleWin:cheat-bool");
	return tools() && (own.isBool() ? own : localSettings().getItem("System:CheatViewFlag-bool")).toBool();
}

bool isOn(const char *flag)
{
	return tools() && gGlobalVal && gGlobalVal->gCheatFlag[flag].toBool();
}

void showLabel(Node &on, const std::string &text, Point at, double size, const char *flag)
{
	// A node has one such label, found by its fixed name. A second call changes or removes that
	// one, even if it names another flag.
	Ref<Node> label = on.childByName(labelName);
	if (!isOn(flag)) {
		if (label)
			label->removeFromParent();
		return;
	}
	if (!label) {
		label = make<Label>();
		on.addChild(label, overAll, labelName);
	}
	auto &shown = static_cast<Label &>(*label);
	shown.setFontSize(size);
	shown.enableOutline({0, 0, 0}, 2);
	shown.setString(text);
	shown.setPosition(at);
}

Ref<Node> showButton(Node &on, const std::string &title, Point at, std::function<void()> act)
{
	if (!tools())
		return {};
	// The title is part of the name: "GM" becomes "btnDeveloperGM". Different titles on one node
	// stand side by side, while the same title finds its button again and only its place and
	// action are replaced.
	std::string name = "btnDeveloper" + title;
	Ref<Node> found = on.childByName(name);
	if (!found) {
		auto made = make<Button>("btn_blue");
		made->setContentSize(160, 54);
		made->setTitleText(title);
		made->getTitleRenderer()->enableOutline({28, 20, 40}, 2);
		on.addChild(found = made, overAll, name);
	}
	auto &button = static_cast<Button &>(*found);
	button.setPosition(at);
	button.setClickCallback(std::move(act));
	return found;
}

void showPanelButton(Node &on)
{
	if (showCheatLabel())
		showButton(on, "GM", {84, 30}, [] {
			if (device().isDesktop())
				gUIMgr->show("cheatView");
		});
}

void cheat(const std::string &cmd, std::initializer_list<std::pair<Value, Value>> args)
{
	if (tools())
		tools()->cheat(cmd, Value::table(args));
}

Value prepareBattle(const Value &battleData, const Value &gameCfg)
{
	return tools() ? tools()->prepareBattle(battleData, gameCfg) : gameCfg;
}

std::string dateText(int64_t time, bool hasWeekday)
{
	using namespace std::chrono;
	sys_seconds moment{seconds(time)};
	// Rounds down to midnight, before 1970 too, so the clock part is never negative: -1 is
	// 23:59:59 on 31 December 1969. For example, 90061 is one day, 1 hour, 1 minute and 1 second,
	// so 1970年1月2日1时1分1秒, and 周5, as ISO counts Friday as 5 and Sunday as 7.
	auto day = floor<days>(moment);
	year_month_day date(day);
	hh_mm_ss clock(moment - day);
	std::string text =
		format("%d年%d月%d日%d时%d分%d秒", {int(date.year()), unsigned(date.month()), unsigned(date.day()), clock.hours().count(),
											clock.minutes().count(), clock.seconds().count()});
	return hasWeekday ? text + "  周" + std::to_string(weekday(day).iso_encoding()) : text;
}

void showEntrance(Node &scene)
{
	if (tools())
		tools()->enter(scene);
}

} // namespace game::developer
