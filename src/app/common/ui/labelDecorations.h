#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

// Names never run out of their frame: what is too wide ends with "...", also when the text or the language changes.
//
//	child<Label>("labName")->as<LabelOmission>(); // as wide as its box in the layout
class LabelOmission : public View {
public:
	explicit LabelOmission(Node &label);
	void setLimitWidth(double width); // instead of the box; what has been cut doesn't come back
	bool isOmission() const { return isCut_; }

private:
	bool onSetString(const std::string &text) override;

	Label &label_;
	std::optional<double> width_;
	bool isCut_ = false;
};

// A text that is wider than its window goes to and fro, so that all of it can be read. Its parent clips:
//
//	nodeNews 300x30 clip
//	  Label labNews left style=body
//
//	ZadaDCreateScrollLabel(child<Label>("labNews"), 300, 40);
class scrollLabel : public View {
public:
	enum Type { Repeat = 1, RepeatReverse, RepeatReset }; // stands still; to and fro; from the start again and again
	explicit scrollLabel(Node &label);
	void start(double width, double speed); // points a second
	void setScrollType(Type type);

private:
	bool onSetString(const std::string &text) override;
	bool startsAtRight() const;
	void scroll();

	Label &label_;
	double width_ = 120, speed_ = 10, home_;
	Type type_ = RepeatReverse;
};
scrollLabel &ZadaDCreateScrollLabel(const Ref<Label> &label, double width = 120, double speed = 10);

} // namespace game
