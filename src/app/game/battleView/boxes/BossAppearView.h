#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// Warns of a boss before it joins in: its figure in flames, its name. No tap shortens it; it closes by itself.
class BossAppearView : public basePanel {
public:
	struct Args {
		Value alarmChief; // {_, monster id, title's text, {scale in percent, x, y}}
		static Args from(const Value &data) { return {data["alarmChief"]}; }
	};
	explicit BossAppearView(Node &layout);
	void onInit(const Args &args);

private:
	void onDestroy(bool cleanup, bool byExit) override;
};

} // namespace game
