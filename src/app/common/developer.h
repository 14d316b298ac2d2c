#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

// What developers see on players' screens, and players never: the ids of what is shown, and buttons that spare a battle.
//
//	developer::showLabel(node, std::to_string(sectionID), {10, 10});
//	if (developer::canClearStages())
//		developer::showButton(node, "一键通关", {320, 60},
//							  [this] { developer::cheat("completeSection", {{"sectionID", next_}}); });
//
// Players' builds are without the tools behind it. There all of this is false and does nothing, whatever the settings say.
namespace game::developer {

bool isBuild();              // the tools are there
bool canClearStages();       // a developer wants buttons that win a stage
bool isOn(const char *flag); // one of the panel's switches, by its name in gCheatFlag
// The developer wants to see ids in the game's own screens.
inline bool showCheatLabel()
{
	return isOn("showCheatLabel");
}

// While that switch is on. Called again, it shows the new text, or none.
void showLabel(Node &on, const std::string &text, Point at, double size = 22, const char *flag = "showCheatLabel");
// Called again, it does the new thing. Gives the button; players' builds have none.
Ref<Node> showButton(Node &on, const std::string &title, Point at, std::function<void()> act);
void showPanelButton(Node &on); // "GM", while the ids are shown; phones have another way to the panel

// Has the server do something that the game's rules don't allow. What it changes comes as in play.
void cheat(const std::string &cmd, std::initializer_list<std::pair<Value, Value>> args = {});

// What a battle is to be played from, after what a developer has asked for: BattleTestData.h.
Value prepareBattle(const Value &battleData, const Value &gameCfg);

std::string dateText(int64_t time, bool hasWeekday = true); // in UTC: 1970年1月1日0时0分0秒  周4, a week begins on Monday

// What the tools bring. There is one, and only in developers' builds.
struct Tools {
	void (*cheat)(const std::string &cmd, const Value &args);
	void (*enter)(Node &scene); // puts the way to the panel over all screens
	Value (*prepareBattle)(const Value &battleData, const Value &gameCfg);
	Tools(void (*request)(const std::string &, const Value &), void (*entrance)(Node &),
		  Value (*battle)(const Value &, const Value &));
};
void showEntrance(Node &scene);

} // namespace game::developer
