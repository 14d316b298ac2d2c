#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// The bubble in place of a quick way that a subscription opens: tells how to get it, and leads there.
//
//	child("nodeQuickTip")->as<QuickUnlockTip>()->init(i18nt_rich_html(470017), AttributeTypeEnum::QUICK_LEARN);
//
// With an attribute it is seen only while that is locked and a store sells it; without one, when the screen likes.
class QuickUnlockTip : public baseView {
public:
	explicit QuickUnlockTip(Node &bubble);
	void init(const Value &tip, int attributeType = 0);
	void updataTipShow();

protected:
	void onMessageListener() override;

private:
	void onBtnJump();
	int attributeType_ = 0;
};

} // namespace game
