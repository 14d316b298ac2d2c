#pragma once

#include "app/common/ui/UIMgr.h"

namespace game::developer {

// A tab of the panel (cheatView.cpp). It lives on an area, a layout that bears the area's name, and is made when somebody
// chooses it for the first time. It keeps its state until the panel closes. It enters itself, by one line in its own file:
//
//	class cheatAddView : public cheatTabView { ... };
//	const CheatTab<cheatAddView> tab{3, "调试", "nodeAdd"};
class cheatTabView : public View {
public:
	explicit cheatTabView(Node &area) : View(area) {}
	virtual void setParentView(basePanel &panel) { panel_ = &panel; }

protected:
	ViewRef<basePanel> panel_;
};

struct CheatTabClass {
	int index; // its place in the bar, from 1
	std::string title, area;
	cheatTabView *(*build)(Node &area);
};
std::vector<CheatTabClass> &cheatTabs(); // by index; filled before main()
extern bool gCheatViewOpen;              // the panel is open

template <class T> struct CheatTab {
	CheatTab(int index, std::string title, std::string area)
	{
		auto &all = cheatTabs();
		auto at = std::find_if(all.begin(), all.end(), [&](auto &other) { return other.index > index; });
		all.insert(at, {index, std::move(title), std::move(area), [](Node &node) -> cheatTabView * { return node.as<T>(); }});
	}
};

} // namespace game::developer
