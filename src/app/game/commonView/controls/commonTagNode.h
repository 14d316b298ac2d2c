#pragma once

#include "app/common/ui/baseView.h"
#include "engine/text/Label.h"

namespace game {

// The row of tabs above a list or page, of which one is current. Tabs grow with their texts and may bear red dots.
// It stands on a node that has what the layout "commonTagNode" has, or on a new one of that layout.
//
//	auto tags = child("nodeTag")->as<commonTagNode>();
//	tags->initTagData({.tagList = {{1, i18nt(440101)}, {2, i18nt(440102), gHintType::MAIL}},
//					   .tagCallBack = [this](auto &tag) { showPage(tag); }});
//	tags->changeCurrentTag(1);
class commonTagNode : public baseView {
public:
	struct Tag {
		Value signTag;    // by which the screen knows it
		Value tagName;    // a deferred text
		int hintType = 0; // of its red dot; 0: none
		Value hintParam = {};
	};
	struct Options {
		std::vector<Tag> tagList;                                                                    // from left to right
		std::function<void(const Value &signTag)> tagCallBack = {};                                  // another one is current
		std::function<void(Node &tag, bool isCurrent, const Value &signTag)> updateTagCallBack = {}; // draws a tag
		std::string chooseIcon = "btn_public_20.png", normalIcon = "btn_public_21.png";
		std::vector<std::string> chooseFontList = {}, normalFontList = {}; // the first with which a text fits
		double iconWidth = 119, iconHeight = 63;
		double chooseShift = -27, normalShift = -25; // the texts' height
		bool isAdaptWidth = true, isUppercase = false;
		double padding = 3, paddingRight = 20;
		std::string redPointGroupStr = {}; // the draw group of the red dots, so that nothing of the tabs covers them
		bool isCenter = false;             // else the row ends at the node's origin
	};

	static ViewRef<commonTagNode> create(); // a new node, to be added somewhere
	explicit commonTagNode(Node &on);

	void initTagData(Options options); // no tag is current then
	void changeCurrentTag(const Value &signTag);
	void resetTag() { current_ = {}; } // the next change is told even to the same tag, without a sound
	const Value &getCurrentTag() const { return current_; }
	void updateTagShow();
	void updateTouchTagShow(Node &tag, bool isChosen, const Value &signTag);
	const NodeList &getNodeTagNormalList() const { return tags_; }

private:
	double buildTag(Node &tag, const Tag &entry);
	void listenTo(Node &tag, const Tag &entry);
	void showText(Node &tag, const Value &signTag, bool isChosen);

	Ref<Node> nodeTagAll = child("nodeTagAll"), nodeTagNormal = child("nodeTagNormal");
	Options options_;
	NodeList tags_;
	Value current_;
};

} // namespace game
