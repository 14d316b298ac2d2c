#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/base/Enum.h"

namespace game {

// What the posts of the council are good for: what each adds to its holder, or to the house that he looks after.
class CouncilDetailView : public touchPanel {
public:
	ENUM(ContentType, Dispatch = 1, Attributes);
	struct Args {
		int type = ContentType::Attributes;
		static Args from(const Value &data) { return {data["type"].toInt(ContentType::Attributes)}; }
	};
	explicit CouncilDetailView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args);

private:
	class Row;
};

} // namespace game
