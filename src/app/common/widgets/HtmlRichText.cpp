/*
 * Follows the layouts of a label: before each one the old pictures are removed or hidden, after it
 * the meta infos are read and a sprite is set for each replaced element. With the cache on, infos
 * and named sprites outlive the layout and are used again.
 */
#include "app/common/widgets/HtmlRichText.h"

#include "engine/base/Format.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

HtmlRichText::HtmlRichText(Node &on) : View(on)
{
	// label() casts without a check, so any other node has to be refused here.
	if (!dynamic_cast<Label *>(&on))
		throw std::logic_error("HtmlRichText: " + on.getName() + " is no label");
	on.addChild(nodeRichRoot_, 0, "_nodeRichRoot");
	label().setRichListener(*this, [this](Label &, Label::RichEvent event) {
		if (event == Label::RichEvent::before)
			cleanRichNodes();
		else
			generateAllRichNodes();
	});
}

Ref<Text> HtmlRichText::create(std::string_view text, std::string_view fontName, double fontSize)
{
	auto label = make<Text>(text, fontSize, fontName);
	label->as<HtmlRichText>();
	return label;
}

void HtmlRichText::setIsHtml(bool isHtml)
{
	label().setHtml(isHtml);
}

// The label tells places in its pixels.
std::vector<HtmlRichText::MetaInfo> HtmlRichText::fetch() const
{
	auto infos = label().getMetaInfos();
	double f = director().screen().labelScaleFactor;
	for (MetaInfo &info : infos)
		info.rect = {info.rect.x / f, info.rect.y / f, info.rect.width / f, info.rect.height / f};
	return infos;
}

void HtmlRichText::cleanRichNodes()
{
	if (!isEnableCache_) {
		nodeRichRoot_->removeAllChildren();
		metaInfos_.clear();
		return;
	}
	// Goes through a copy, since removing a picture changes the list of children.
	for (auto &picture : NodeList(nodeRichRoot_->getChildren())) {
		if (picture->getName().empty())
			picture->removeFromParent(); // would never be found again
		else
			picture->setVisible(false);
	}
}

void HtmlRichText::generateAllRichNodes()
{
	// With the cache the infos of the first layout stay in force until they are emptied.
	if (!isEnableCache_ || metaInfos_.empty())
		metaInfos_ = fetch();
	generateAllDebugNodes();
	for (const MetaInfo &info : metaInfos_) {
		const TextElement &element = info.element;
		if (element.kind != TextElement::Kind::replace)
			continue;
		if (element.custom.empty() || element.custom == "Sprite") {
			auto sprite = generateRichNode(info, element.param, element.scale <= 0);
			// A label under a mask passes it on, or its pictures would show outside the mask.
			if (const Look *look = node.ownLook(); sprite && look && (look->mask || look->joinsMask))
				sprite->setMaskCascadeEx(true, true, true);
		} else if (element.custom == "Animation") {
			// The param is a url-encoded JSON object; file is a pattern that takes the frame's
			// number, from astart to aend.
			auto frames = Json::decode(urlDecode(element.param)).value;
			std::string file = frames["file"].toText();
			int first = frames["astart"].toInt(1), last = frames["aend"].toInt(1);
			auto sprite = generateRichNode(info, "#" + format(file, {first}), element.scale == 0);
			if (!sprite || last <= first)
				continue;
			// The sprite is captured as a plain pointer, because a Ref within its own action would
			// keep it alive. From 1 to 3 the frames run 1, 2, 3, 1.
			auto next = [=, at = std::make_shared<int>(first), sprite = sprite.get()] {
				*at = *at < last ? *at + 1 : first;
				sprite->setSpriteFrame("#" + format(file, {*at}), false);
			};
			// A sprite from the cache may still run the animation of an earlier layout.
			sprite->stopAllActions();
			sprite->run(forever(sequence({delay(1.0 / 6), call(next)})));
		}
	}
}

void HtmlRichText::setIsDebugEnable(bool flag)
{
	if (flag == bool(debugNode_))
		return;
	if (flag) {
		debugNode_ = make<DrawNode>();
		node.addChild(debugNode_, 2, "_debug_nodeRichRoot");
		generateAllDebugNodes();
	} else {
		debugNode_->removeFromParent();
		debugNode_ = nullptr;
	}
}

void HtmlRichText::generateAllDebugNodes()
{
	if (!debugNode_)
		return;
	debugNode_->clear();
	// Before any infos are stored they are read just for drawing and not kept.
	for (const MetaInfo &info : metaInfos_.empty() ? fetch() : metaInfos_)
		debugNode_->rectangle(info.rect, {0, 0, 0, 0}, {0, 0, 255}, 1);
}

Ref<Sprite> HtmlRichText::generateRichNode(const MetaInfo &info, const std::string &picture, bool stretch)
{
	const TextElement &element = info.element;
	// Names must differ under the cache: two places with the same name share one sprite, which
	// ends up at the later one.
	Ref<Sprite> sprite = isEnableCache_ && !element.name.empty() ? nodeRichRoot_->find<Sprite>(element.name) : nullptr;
	if (sprite) {
		sprite->setSpriteFrame(picture);
		sprite->setVisible(true);
	} else {
		sprite = make<Sprite>(picture);
		if (!sprite->getSpriteFrame())
			return nullptr;
		nodeRichRoot_->addChild(sprite, 0, element.name);
	}
	Size size = sprite->getPictureSize();
	// A picture of 80 by 80 in a place of 40 by 20 gets the scales 0.5 and 0.25. An animation
	// keeps the scale of its first frame.
	if (stretch && size.width > 0 && size.height > 0)
		sprite->setScale(info.rect.width / size.width, info.rect.height / size.height);
	else
		sprite->setScale(element.scale);
	sprite->setAnchorPoint({0.5, 0.5});
	sprite->setPosition(info.rect.centre() + Point{element.offsetCx, element.offsetCy});
	return sprite;
}

const HtmlRichText::MetaInfo *HtmlRichText::getTouchMetaInfo(Point world) const
{
	// The pointer leads into metaInfos_ and holds only until the list is filled anew or cleared.
	for (const MetaInfo &info : metaInfos_)
		if (info.rect.contains(node.toNode(world)))
			return &info;
	return nullptr;
}

} // namespace game
