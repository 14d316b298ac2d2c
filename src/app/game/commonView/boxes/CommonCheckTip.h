#pragma once

#include "app/common/ui/touchPanel.h"
#include "engine/text/Label.h"

namespace game {

// Has something confirmed, with a box to tick: mostly "don't ask again". It only tells the tick; what that
// means, and for how long, is the asker's affair.
//
//	auto draw = [this](bool ticked) { ... };
//	showCommonCheckTip(*this, {.describe = i18nt(460096), .toggleTxt = i18nt(460097), .callBack = draw});
class CommonCheckTip : public touchPanel {
public:
	struct Question {
		Value title, describe, toggleTxt; // deferred texts
		bool isHtmlDesc = false, toggleState = false;
		Value okTxt, cancelTxt; // or plain ones
		bool hasCost = false;   // shows "nodeCost", which the asker fills
		std::function<void(bool isTicked)> callBack;
		std::function<void()> cancelHandler;

		static Question from(const Value &data); // without callbacks
	};
	// A question whose callbacks have an owner: only showCommonCheckTip() makes one that has callbacks.
	class Args {
	public:
		static Args from(const Value &data) { return Args(Question::from(data)); }

	private:
		explicit Args(Question question) : question_(std::move(question)) {}
		Question question_;
		friend class CommonCheckTip;
		friend ViewRef<CommonCheckTip> showCommonCheckTip(const Owner &owner, Question question);
	};

	explicit CommonCheckTip(Node &layout);
	void onInit(const Args &args);

private:
	void updateCheckMark();
	void onBtnOk();
	void onCancelClick();
	void onToggleClick();

	Ref<Node> checkmark = child("checkmark"), window = child("bgMain");
	Question options_;
	bool isAnswered_ = false;
};

// Opens it, or asks anew in the one that is open. Callbacks go with their owner.
ViewRef<CommonCheckTip> showCommonCheckTip(const Owner &owner, CommonCheckTip::Question question);

} // namespace game
