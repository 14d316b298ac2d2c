#pragma once

#include "app/common/ui/RisingTips.h"
#include "app/common/ui/msgTip.h"

namespace game {

// The runs of toasts that are under way. The functions of msgTip.h start and end them; nobody else needs them.
struct PromptTips {
	PromptTips();
	~PromptTips();
	PromptTips(const PromptTips &) = delete;

	RisingTips floating{127.5}, rewards{0};
	std::shared_ptr<const RewardTips> rewardLook; // of the running one
};

extern PromptTips *gPromptTips;

} // namespace game
