#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// A word with the alliance's badge: a welcome, or a question before something that can't be taken back.
class AlliancePromptView : public touchPanel {
public:
	enum Type { OP_TYPE_JOIN = 1, OP_TYPE_CREATE, OP_TYPE_EXIT, OP_TYPE_APPROVE_LEADER };
	struct Args {
		int type = OP_TYPE_JOIN;
		Value reward = {}; // of a welcome: shown when the box has closed
		int64_t uid = 0;   // to whom the lead is handed over
		static Args from(const Value &data) { return {data.toInt(OP_TYPE_JOIN)}; }
	};
	explicit AlliancePromptView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void confirm();

	Args args_;
};

} // namespace game
