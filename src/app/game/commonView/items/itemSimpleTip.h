#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// Only the name of an item and what kind of thing it is, beside whatever names it. The next touch closes it.
//
//	gUIMgr->showTip<itemSimpleTip>({itemID})->adjustTips(*button);
class itemSimpleTip : public basePanel {
public:
	struct Args {
		int64_t id = 0;
		static Args from(const Value &data) { return {data["id"].toWhole()}; }
	};
	explicit itemSimpleTip(Node &layout);
	void onInit(const Args &args) { init(args); }
	void init(const Args &args);
	void adjustTips(Node &target);

private:
	Ref<Node> nodeTips = child("nodeTips");
};

} // namespace game
