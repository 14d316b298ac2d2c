#pragma once

#include "engine/draw/DrawNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

// Puts sprites over the places that a label's markup keeps free for pictures, anew at each layout, and
// tells which picture or tappable run a touch has hit.
//
//	label.as<HtmlRichText>()->setIsHtml(true);
//	label.setString("Pay 5 <replace param=\"#icon_item_01.png\" ... ></replace>");
class HtmlRichText : public View {
public:
	using MetaInfo = Label::MetaInfo; // here in the label's own points

	explicit HtmlRichText(Node &label);
	static Ref<Text> create(std::string_view text, std::string_view fontName, double fontSize); // a new one

	void setIsHtml(bool isHtml);
	const MetaInfo *getTouchMetaInfo(Point world) const; // the first that is hit; null: none
	const std::vector<MetaInfo> &getMetaInfos() const { return metaInfos_; }

	// Keeps the pictures over later layouts, where they were at the first one, and finds them by their names.
	// New meta infos, or none for a fresh look, end that.
	void enableCache(bool flag) { isEnableCache_ = flag; }
	bool isEnableCache() const { return isEnableCache_; }
	void setMetaInfos(std::vector<MetaInfo> metaInfos) { metaInfos_ = std::move(metaInfos); }

	void setIsDebugEnable(bool flag); // for developers: a frame around each

private:
	Label &label() const { return static_cast<Label &>(node); }
	std::vector<MetaInfo> fetch() const;
	void cleanRichNodes();
	void generateAllRichNodes();
	void generateAllDebugNodes();
	Ref<Sprite> generateRichNode(const MetaInfo &info, const std::string &picture, bool stretch);

	Ref<Node> nodeRichRoot_ = make<Node>();
	Ref<DrawNode> debugNode_; // only while it is asked for
	std::vector<MetaInfo> metaInfos_;
	bool isEnableCache_ = false;
};

} // namespace game
