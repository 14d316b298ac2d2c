#pragma once

#include "app/common/helpers/animations.h"

namespace game {

// Lies over all screens and plays a short effect where a finger lands, unless a button has taken the touch or the screen in
// front has tap effects of its own. It takes no touch away from anybody. GlobalVal::gIsGlobalClickEffect switches it on.
class GlobalClickView : public View {
public:
	explicit GlobalClickView(Node &layer);

	void createClickEffect(Point world);
	void stopClickEffect();
	void createLoopEffect(Point world); // goes on until it is stopped
	void stopLoopEffect();

private:
	void onTouchBegan(Point world);

	PlayingAnim click_, loop_; // made once
};

} // namespace game
