#pragma once

#include "app/constdef/CommonTalkDef.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game::alliance {

// The speech bubble in which the steward reads the announcement: it grows with the text up to some rows, then the text can be
// moved. For who may change the announcement, all of it is a button.
class AllianceTalk : public View {
public:
	using Horizontal = CommonTalkDef::Horizontal;
	using Vertical = CommonTalkDef::Vertical;
	explicit AllianceTalk(Node &layout);
	struct Look {
		double minW = 166, maxW = 312;           // of the text
		int maxRow = 3;                          // more can be moved
		bool hideChangeSize = false;             // as wide and high as it may be, whatever the text
		int horizontalPlace = Horizontal::Right; // the speaker stands at its left; Left: at its right
		int verticalPlace = Vertical::Bottom;    // the arrow hangs from the lower edge; Top: it stands on the upper one
		int arrowHDirection = Horizontal::Right; // to where the arrow's tip leans
		double arrowPosPercent = 0.3;            // of the width, from the speaker's side
		bool hideArrow = false, hideAni = false;
	};
	void updateView(const Value &title, const Value &text, const Look &look); // plain or deferred; players' texts are no markup
	void showAni(bool isLoop = false); // it pops up; or it breathes for as long as it is seen
	void updateBtnEditShow(bool mayEdit);
	void setHandle(std::function<void()> edit) { child<Button>("btnEdit")->setClickCallback(std::move(edit)); }

private:
	void placeArrow(Size bubble, const Look &look);
};

} // namespace game::alliance
