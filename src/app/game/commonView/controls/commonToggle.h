#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

namespace game {

// A row of up to ten buttons, copies of the node's "Button_tab", of which one is chosen. Each has a look for either
// state: its children "node_Defeat" and "node_select".
class commonToggle : public View {
public:
	struct Entry {
		std::optional<int> tag = {};                                       // its place, unless given
		std::string name = {};                                             // "tab1", "tab2"...
		std::function<bool(int tag, const std::string &name)> handle = {}; // tapped; true: the choice stays as it was
	};
	struct Param {
		std::vector<Entry> tabsetArray;                                                        // as many as there are buttons
		int selectedIndex = 1;                                                                 // 0: none at first
		std::function<void(int tag, const std::string &name, Button &button)> itemHandle = {}; // each new button
	};

	using View::View;
	void initView(const Param &param);
	void changeSelectedBtn(int index); // the look alone
	int getSelected() const { return selected_; }

private:
	void onTap(int index);
	void draw(int index, bool isSelected);

	Ref<Button> template_ = child<Button>("Button_tab");
	std::vector<Ref<Button>> buttons_;
	std::vector<Entry> entries_;
	int selected_ = 0;
};

} // namespace game
