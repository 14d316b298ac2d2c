#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <functional>

namespace game {

// A label whose text changes with the time: it is asked for at once, and then every second for as long as the label lives.
//
//	child<Label>("labTime")->as<LiveText>()->show([end] { return timeLeftText(end); });
//
// The text may be one of another language's (i18nt); nothing leaves the label as it is. A countdown that ends with something
// being done is a TimeText.
class LiveText : public View {
public:
	explicit LiveText(Node &label);
	void show(std::function<Value()> text);
	void refresh();

private:
	std::function<Value()> text_;
};

} // namespace game
