#pragma once

#include "app/game/commonView/lists/commonScrollView.h"
#include "engine/base/Value.h"

namespace game {

// A strip of tabs that scrolls where it is too long. It stands on a horizontal scroll view that holds the cell to
// copy, "nodeTab".
//
//	auto tabs = child<ScrollView>("scrollTabs")->as<commonChooseBtn>();
//	tabs->setTabChangCallback([this](auto &tab) { showPage(tab.type); });
//	tabs->updateTabList({{.type = 1, .text = 490101}, {.type = 2, .text = 490102, .hint = gHintType::MAIL}});
//	tabs->switchToType(1);
class commonChooseBtn : public View {
public:
	struct Tab {
		int type = 0;
		Value text;   // its id
		int hint = 0; // the type of its red dot; 0: none
	};
	using TabHandler = std::function<void(const Tab &)>;

	explicit commonChooseBtn(Node &scrollView);

	void updateTabList(std::vector<Tab> tabs);
	void updateSize(double itemWidth); // as wide as all tabs are then
	void setTabChangCallback(TabHandler handler) { changed_ = std::move(handler); }
	void setStopChangeHandler(std::function<bool(const Tab &)> handler) { stops_ = std::move(handler); } // true: refused
	void setMaxWidth(double width) { maxWidth_ = width; }                                                // of a tab's text
	void switchToType(int type); // as a tap on it; brings it into view
	std::optional<int> getType() const { return type_; }

private:
	class Cell;
	void change(const Tab &tab);
	void draw(Node &cell, const Tab &tab) const;

	commonScrollView &list() const { return *node.as<commonScrollView>(); }

	Ref<Node> template_ = child("nodeTab");
	std::vector<Tab> tabs_;
	std::optional<int> type_;
	double maxWidth_ = 112;
	TabHandler changed_;
	std::function<bool(const Tab &)> stops_;
};

} // namespace game
