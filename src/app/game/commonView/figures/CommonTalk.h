#pragma once

#include "app/common/ui/baseView.h"
#include "app/constdef/CommonTalkDef.h"
#include "engine/text/Label.h"

namespace game {

// A speech bubble that grows with what is said, up to four rows, and pops up out of the speaker's mouth.
//
//	auto talk = CommonTalk::create();
//	child("nodeTalk")->addChild(&talk->node);
//	talk->updateView({.txt = i18nt(490201)});
//
// Its lower left corner stands at the node's place. One bubble says line after line.
class CommonTalk : public baseView {
public:
	using Horizontal = CommonTalkDef::Horizontal;
	using Vertical = CommonTalkDef::Vertical;
	struct Line {
		Value txt; // plain or deferred, with markup
		std::string fontName = {};
		double lineSpacing = 0, maxW = 312;
		bool hideChangeSize = false; // as wide as it may be, whatever the text
		int maxRow = 4;
		int horizontalPlace = Horizontal::Right; // the speaker stands at its left; Left: at its right
		int verticalPlace = Vertical::Bottom;    // the arrow hangs from the lower edge; Top: it stands on the upper one
		int verticalAlign = Vertical::Bottom;    // it grows up; Top: down
		int arrowHDirection = Horizontal::Right; // to where the arrow's tip leans
		double arrowPosPercent = 0.3;            // of the width, from the speaker's side
		bool hideArrow = false, hideAni = false;
	};

	static ViewRef<CommonTalk> create();
	explicit CommonTalk(Node &layout);
	void updateView(const Line &line);
	void showAni(bool isLoop = false);
	Size getTalkSize() const { return bgTalk->getContentSize(); }

private:
	double textWidth(const Line &line);

	Ref<Node> bgTalk = child("bgTalk"), scrollView = child("scrollView"), nodeArrow = child("nodeArrow"),
			  iconArrow = child("iconArrow"), talkBubbleItem = child("talkBubbleItem"), nodeAni = child("nodeAni");
	Ref<Label> labTalk = child<Label>("labTalk"), labTest = child<Label>("labTest");
	Point itemPlace_ = talkBubbleItem->getPosition(), aniPlace_ = nodeAni->getPosition();
};

// In the middle of an empty list: somebody stands there and says why. Called again, he stays.
void speakInEmptyList(Node &list, const Value &text);

} // namespace game
