#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// A box over the screen below: its content springs up, and a tap beside it or the back key closes it.
class touchPanel : public basePanel {
public:
	explicit touchPanel(Node &layout);

protected:
	void playOpenAni() override;
	void onDestroy(bool cleanup, bool byExit) override;

private:
	Ref<Node> content() const;
};

} // namespace game
