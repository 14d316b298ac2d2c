#pragma once

#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/base/Value.h"
#include "engine/widget/Button.h"

#include <array>

namespace game {

// A field that shows what is chosen; a tap on it opens the list of all that can be. It stands on the layout of its name:
//
//	language : commonDropDownBox 0,120
//
//	auto language = child("language")->as<commonDropDownBox>();
//	language->initData({{i18nt(100001), 1}, {i18nt(100002), 2}}, [this](const Value &tag) { choose(tag); });
class commonDropDownBox : public View {
public:
	struct Entry {
		Value title;    // a text or a deferred one
		Value tag = {}; // its place, from 1, unless given
	};
	explicit commonDropDownBox(Node &layout);
	void initData(std::vector<Entry> entries, std::function<void(const Value &tag)> chosen = {});
	void setChooseTag(const Value &tag); // tells nobody
	const Value &getSelectTag() const { return tag_; }
	Ref<Node> getSelectSingle() const;       // the row of what is chosen, while the list is open
	void setUppercase() { isUpper_ = true; } // what is chosen stands in capitals; before initData
	void setOpensUpwards(bool upwards) { isUp_ = upwards; }
	void setTouchClose() { isTouchPassed_ = true; } // a tap beside the open list closes it, and reaches what lies there
	void setDropDownCallback(std::function<void()> opened) { opened_ = std::move(opened); }
	void setDropUpCallback(std::function<void()> closed) { closed_ = std::move(closed); }
	using UpdateItem = std::function<void(Node &row, bool isChosen)>;
	void setUpdateItemCallback(UpdateItem update) { update_ = std::move(update); } // gives the rows another look

	// --- other looks than the layout's. A custom list stays as it has been placed; with parameters it is as high as its entries
	// again, in a frame of its own.
	struct CustomParam {
		double borderOffsetY = 0, scrollOffsetY = 0; // of the frame from the field's far edge, of the list from its near one
		std::array<double, 4> borderPadding = {};    // by which the frame is larger: the first and third in width
	};
	void setIsCustom(bool custom) { isCustom_ = custom; }
	void setCustomParam(const CustomParam &param) { customParam_ = param; }
	void setOffset(Point larger);             // the list, by so much
	void setSize(Size size) { size_ = size; } // only kept, for the screen
	Size getSize() const { return size_; }
	struct Place { // points count from the middle of the field's upper edge; {}: the usual place
		std::optional<Point> anchorPoint = {}, point = {};
		std::optional<Size> size = {};
	};
	void setBaseBorderInfo(const Place &place); // the field's ground
	void setBtnChooseInfo(const Place &place);
	void setArrowInfo(const Place &place, bool isfy = false); // isfy: upside down
	void setTextChooseInfo(const Place &place, Color color = {255, 255, 255});
	void setBorderInfo(const Place &place); // the open list's frame
	void setScrollInfo(const Place &place);

	bool isOpen() const { return isOpen_; }
	void openBox();
	void closeBox();

private:
	void choose(const Value &tag);
	void frameList(const CustomParam &custom);
	void put(Node &part, const Place &place, const Place &usual) const;

	Ref<Button> btnChoose_ = child<Button>("btnChoose");
	Ref<Node> nodeList_ = child("nodeList"), arrow_ = child("frame_arrow");
	Ref<Widget> beside_; // takes the taps that close the list
	std::vector<Entry> entries_;
	std::function<void(const Value &)> chosen_;
	Value tag_;
	std::function<void()> opened_, closed_;
	UpdateItem update_;
	bool isCustom_ = false;
	std::optional<CustomParam> customParam_;
	Point offset_;
	Size size_;
	bool isOpen_ = false, isUp_ = false, isUpper_ = false, isTouchPassed_ = false;
	int z_ = 0;
};

} // namespace game
