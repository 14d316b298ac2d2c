#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

// How a toast looks: a line or a few on a strip, with a picture before them if it likes. Those who show toasts move
// it, fade it and take it away.
class commonPromptTip : public engine::View {
public:
	struct Other {
		std::string bg;              // the strip, instead of the usual one
		std::optional<double> scale; // of the icon; as wide as others unless set
		engine::Point offset;        // of the icon
	};

	static engine::ViewRef<commonPromptTip> create();
	explicit commonPromptTip(engine::Node &layout);

	// A plain text or a deferred one, with markup; the icon by its picture's name, or a sprite.
	void showTip(const engine::Value &message, const std::string &icon = {}, const Other &other = Other());
	void showTip(const engine::Value &message, const engine::Ref<engine::Node> &icon, const Other &other = Other());
	double getViewHeight() const { return deltaH_ + 60; }
	void addToCurrentScene(const std::string &viewName = "commonPromptTip"); // above everything

private:
	double layOutMessage(double highest);

	engine::Ref<engine::Node> bg_ = child("Image_1"), iconHolder_ = child("Image_IconBg");
	engine::Ref<engine::Label> message_ = child<engine::Label>("Text_message");
	double deltaH_ = 0; // by which the last message has made it higher
};

} // namespace game
