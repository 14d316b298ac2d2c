#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/widget/Button.h"

namespace game {

// What the academy's level gives and what the next one would, and what that takes: raises it, or leads to the
// council when the heroes there aren't ready.
class AcademyBuildPreView : public touchPanel {
public:
	explicit AcademyBuildPreView(Node &layout);
	void onInit(const Args &) { initData(); }

private:
	void onMessageListener() override;
	void initData();

	Ref<Button> btnSummom = child<Button>("btnSummom"), btnUpLevel = child<Button>("btnUpLevel");
};

} // namespace game
