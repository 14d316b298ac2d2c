#pragma once

#include "app/game/developer/panel/cheatTab.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game::developer {

struct CheatButton {
	std::string btnName;
	std::function<void(Button &button)> handle; // may give its button a new title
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
	static std::vector<Shown> of(Tab tab);
};

// --- what buttons do, as data

using Press = std::function<void(Button &button)>;
Press opens(const std::string &screen, UIType layer = UIType::Panel, const Value &args = {}); // one to come says so itself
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

// Flips something, and says how it stands now; a text that is empty isn't said.
struct Switch {
	std::function<bool()> get;
	std::function<void(bool isOn)> set;
};
Switch ofSetting(const std::string &key); // a "-bool" of the local settings
Press flips(Switch what, const std::string &toastOn, const std::string &toastOff);
// The same with how it stands in its title, after which comes what the toast adds to that; without a toast nothing is said.
CheatButton stateButton(const std::string &title, Switch what, const char *on, const char *off, const char *toastAdds = nullptr);

// Flips a setting, and its title says how it stands.
std::string switchTitle(const std::string &title, const std::string &key, bool reverse = false);
CheatButton simpleSwitchButton(const std::string &title, const std::string &key, bool reverse = false);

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
