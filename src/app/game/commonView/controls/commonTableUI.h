#pragma once

#include "engine/base/Value.h"
#include "engine/widget/Button.h"

namespace game {

// Makes buttons of a layout into tabs: one is chosen, a tap chooses another. A screen holds it as a member:
//
//	commonTableUI tabs_;
//	tabs_.init({.parent = child("nodeTabs"), .selectedIndex = 1,
//				.tableChangleCallback = [this](int index, auto) { showPage(index); }});
//
// Indices count from 1. Without icons or a way of its own to draw them, the chosen button is bright, the others dim.
class commonTableUI : public Owner {
public:
	using ButtonRef = Ref<Button>;
	struct StateIcons {
		std::string select, nomal;
	};
	struct Options {
		Ref<Node> parent;                         // its buttons, and the first button of each other child; or
		std::vector<std::string> tableNames = {}; // those of these names, wherever below it
		std::optional<StateIcons> stateIcons = {};
		bool buttonEventIgnoreDisconnect = false;
		std::optional<double> enableClickAction = {}; // how small a pressed button gets
		std::optional<int> selectedIndex = {};        // told as well
		std::function<void(int index, std::optional<int> former)> tableChangleCallback = {};
		std::function<void(Button &button, bool isSelected)> btnUpdateCallback = {}; // draws a button
		Ref<Node> frameChooseItem = {};                                              // moves to the chosen button
		std::function<bool(int index)> clickCheckHanlder = {};                       // false: that one can't be chosen
		std::optional<int64_t> i18nKeyStart = {};                                    // the titles' ids, one after the other; or
		std::vector<Value> i18nKeys = {};
		std::vector<std::string> icons = {}; // pictures: of the buttons, or of a node in each
		std::string iconTarget = {};
		std::function<ButtonRef(const ButtonRef &)> decorate = {}; // before a button is used
	};

	~commonTableUI() { endLife(); }
	void init(Options options);
	void setSelectedIndex(int index, bool quiet = false);
	std::optional<int> getSelectedIndex() const { return selected_; }
	const std::vector<ButtonRef> &getTableBtns() const { return buttons_; }
	ButtonRef getTableTargetBtns(int index) const;
	void updateTableBtns();

private:
	void findButtons();
	void draw(int index, bool isSelected);
	void moveFrame();

	Options options_;
	std::vector<ButtonRef> buttons_;
	std::optional<int> selected_;
};

} // namespace game
