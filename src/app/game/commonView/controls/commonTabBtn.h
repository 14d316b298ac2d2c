#pragma once

#include "engine/node/View.h"
#include "engine/widget/Button.h"

#include <optional>

namespace game {

struct TabSetting {
	std::optional<std::string> title = {}, name = {}; // "tab1" and so on
	std::optional<int> tag = {};                      // its place, from 1
	std::function<void(int tag, const std::string &name)> handle =
		{};                                       // it has become the current one; without it taps do nothing
	std::string choosePng = {}, unChoosePng = {}; // also of the tabs after it that name none
	std::optional<double> fontSize = {};          // only commonTabBtnEX
};

// What both bars of tabs share: up to five equal tabs, made from the one in the layout. The current one is bright and takes no
// touches. See commonTagNode for the bar that screens use.
class tabBar : public View {
public:
	Ref<Button> getTabByTag(int tag) const; // the first; else empty
	Ref<Button> getTabByName(const std::string &name) const;
	const std::vector<Ref<Button>> &getTabs() const { return tabs_; }

	// For the next build or switch.
	void setFontSize(double size) { fontSize_ = size; }
	void setChooseColor(Color color) { chooseColor_ = color; }
	void setUnChooseColor(Color color) { unChooseColor_ = color; }
	void setChoosePng(const std::string &picture) { choosePng_ = picture; }
	void setUnChoosePng(const std::string &picture) { unChoosePng_ = picture; }
	void setContentSize(Size size) { size_ = size; }
	Size getContentSize() const { return size_; }

protected:
	static constexpr int most = 5;
	tabBar(Node &layout, Size size) : View(layout), size_(size) {}
	static int checkedCount(int count, const std::vector<TabSetting> &settings); // throws where settings are missing
	void entitle(Button &tab, int index, const TabSetting &setting);
	void press(const Ref<Button> &tab);
	virtual void switchTo(int tag) = 0;

	Ref<Node> row_ = child("Node_tab");
	std::vector<Ref<Button>> tabs_{child<Button>("Button_tab")};
	std::vector<std::function<void(int, const std::string &)>> handles_;
	Size size_;
	std::string choosePng_, unChoosePng_;
	Color chooseColor_, unChooseColor_;
	double fontSize_ = 0;
};

//	child("tabs")->as<commonTabBtn>()->initView({.tabNum = 2, .tabsetArray = {{.title = "Day", .handle = day}, {...}}});
class commonTabBtn : public tabBar {
public:
	struct Options {
		int tabNum = 1, defaultClick = 1;
		std::vector<TabSetting> tabsetArray;
		std::optional<Size> size = {};
		double interval = 0;
		bool hasShadow = false;
		bool hasBgSelect = false;    // marks the first choice, and stays there
		bool unDefaultClick = false; // none is current at first
	};
	explicit commonTabBtn(Node &layout);
	void initView(const Options &options); // also again, with another number of tabs
	void clickByIndex(int index);          // as a tap, without its sound
	void clickByTag(int tag);
	void setRedPointState(int tag, bool visible);
	void setBigRedPointCount(int tag, int count);
	Ref<Button> getCurTab() const { return current_; }
	void setBtnTouchEnabled(int index, bool enabled = false);

private:
	void switchTo(int tag) override;
	Ref<Button> current_;
};

// The slimmer one: a label a tab, lines between them, a ground, a "new" mark and a light.
class commonTabBtnEX : public tabBar {
public:
	struct Options {
		int tabNum = 1;
		std::optional<int> defaultClick = {}; // the one before
		std::vector<TabSetting> tabsetArray;
	};
	explicit commonTabBtnEX(Node &layout);
	void initView(const Options &options);
	void reset(); // before it is built again
	void setDefaultClick(int index);
	void setChooseLight() { hasLight_ = true; }
	void setRedPointState(int tag, bool visible);
	void setNewState(int tag, bool visible);

private:
	void switchTo(int tag) override;
	int default_ = 1;
	bool hasLight_ = false;
};

} // namespace game
