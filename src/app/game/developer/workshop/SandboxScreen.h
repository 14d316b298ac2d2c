#pragma once

#include "app/game/developer/testPanel.h"

namespace game::developer {

// Base of screens on which a method is tried: a stage in the middle of the screen, built anew by "Rest" and at each opening, and
// a debug window beside it.
class SandboxScreen : public testPanel {
public:
	explicit SandboxScreen(Node &layout);

protected:
	virtual void initStage() = 0; // fills an empty stage, and begins anew
	virtual void window() {}      // its debug window's content
	void setWindow(std::string title, double height = 330)
	{
		title_ = std::move(title);
		height_ = height;
	}
	void resetGame();
	void onEnterOther() override;

	Ref<Node> nodeStageRoot;

private:
	std::string title_;
	double height_ = 0;
};

} // namespace game::developer
