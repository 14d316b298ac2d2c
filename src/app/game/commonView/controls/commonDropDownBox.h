#pragma once

#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/base/Value.h"
#include "engine/widget/Button.h"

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
		Value title; // a text or a deferred one
		Value tag;
	};
	explicit commonDropDownBox(Node &layout);
	void initData(std::vector<Entry> entries, std::function<void(const Value &tag)> chosen = {});
	void setChooseTag(const Value &tag); // tells nobody
	const Value &getSelectTag() const { return tag_; }
	void setOpensUpwards(bool upwards) { isUp_ = upwards; }

	bool isOpen() const { return isOpen_; }
	void openBox();
	void closeBox();

private:
	void choose(const Value &tag);

	Ref<Button> btnChoose_ = child<Button>("btnChoose");
	Ref<Node> nodeList_ = child("nodeList"), arrow_ = child("frame_arrow");
	Ref<Widget> beside_; // takes the taps that close the list
	std::vector<Entry> entries_;
	std::function<void(const Value &)> chosen_;
	Value tag_;
	bool isOpen_ = false, isUp_ = false;
	int z_ = 0;
};

} // namespace game
