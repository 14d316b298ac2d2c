#pragma once

#include "app/game/developer/panel/cheatTab.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

#include <set>

namespace game::developer {

// What a button does. It may give its button a new title.
struct Press : std::function<void(Button &button)> {
	using function::function;
	std::string screen; // that it opens; "": none
};
struct CheatButton {
	std::string btnName;
	Press handle;
};

// A titled group of buttons on the tab of designers and testers or on that of programmers. It enters itself, each in a
// file of its own, and is made anew with each panel, so that titles tell how things stand:
//
//	const CheatGroup mine{CheatGroup::programmers, 40, "My tools", [] {
//		return std::vector<CheatButton>{{"Give gold", cheats("addResource", "{type=1,id=10001,count=500}")},
//										{"My screen", opens("MyView")}};
//	}};
struct CheatGroup {
	enum Tab { testers, programmers };
	struct Shown {
		std::string name;
		std::vector<CheatButton> btns;
	};
	CheatGroup(Tab tab, int order, std::string name, std::function<std::vector<CheatButton>()> buttons);
	static std::vector<Shown> of(Tab tab); // without the buttons whose screens nobody has built
	static std::set<std::string> screensToCome();
};

// --- what buttons do, as data

Press opens(const std::string &screen, UIType layer = UIType::Panel, const Value &args = {});
Press opensWith(UIType layer, const std::string &screen, const char *args); // as people type them
inline Press opensTip(const std::string &screen)
{
	return opens(screen, UIType::Tip);
}
inline Press opensBox(const std::string &screen)
{
	return opens(screen, UIType::Box);
}
Press cheats(const std::string &cmd, const std::string &args = {}); // args as people type them; nothing before the login
Press does(std::function<void()> act);

// A text of res/tables/client/developer_values: addresses and names with which developers try things. "" without a row.
std::string developerValue(const char *name);

// Flips something, and says how it stands now; a text that is empty isn't said.
struct Switch {
	std::function<bool()> get;
	std::function<void(bool isOn)> set;
};
Switch ofSetting(const std::string &key); // a "-bool" of the local settings
Switch ofCheatFlag(const char *name);     // in gCheatFlag: gone with the next start
Press flips(Switch what, const std::string &toastOn, const std::string &toastOff);
// The same with how it stands in its title, after which comes what the toast adds to that; without a toast nothing is said.
CheatButton stateButton(const std::string &title, Switch what, const char *on, const char *off, const char *toastAdds = nullptr);

// Flips a setting, and its title says how it stands.
std::string switchTitle(const std::string &title, const std::string &key, bool reverse = false);
CheatButton simpleSwitchButton(const std::string &title, const std::string &key, bool reverse = false);

// Ends the program for the sake of the crash reports. Tests put something else here.
extern std::function<void()> crashProgram;

// A tab that shows groups of buttons in a list, with a field that searches their titles. Its layout stands on cheatButtons.
class cheatButtonsView : public cheatTabView {
public:
	cheatButtonsView(Node &area, CheatGroup::Tab tab, const char *scrollView);

private:
	void updateShowList();

	std::vector<CheatGroup::Shown> tableBtnNew;
	std::string filterPattern;
	Ref<ScrollView> list_;
};

} // namespace game::developer
