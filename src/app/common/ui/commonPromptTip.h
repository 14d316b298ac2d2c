#pragma once

#include "app/common/ui/msgTip.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

// How a toast looks: a line or a few on a strip, with a picture before them if it likes. Those who show toasts move
// it, fade it and take it away.
class commonPromptTip : public View {
public:
	static ViewRef<commonPromptTip> create();
	explicit commonPromptTip(Node &layout);

	// A plain text or a deferred one, with markup.
	void showTip(const Value &message, const ToastLook &look = {});
	void popMessage(double seconds);                                         // the words grow from nothing
	double getExtraHeight() const { return deltaH_; }                        // above that of one line
	double getViewHeight() const { return 60 + deltaH_; }                    // of all, with the air around it
	void addToCurrentScene(const std::string &viewName = "commonPromptTip"); // above everything

private:
	double layOutMessage(double highest);

	Ref<Node> bg_ = child("Image_1"), iconHolder_ = child("Image_IconBg");
	Ref<Label> message_ = child<Label>("Text_message");
	double deltaH_ = 0; // by which the last message has made it higher
};

} // namespace game
