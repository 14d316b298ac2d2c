#pragma once

#include "engine/widget/Widget.h"

namespace engine {

class Label;

enum class TextFieldEvent { attached, detached, inserted, deleted }; // the keyboard, characters

// A place to type into. A tap gives it the keyboard; enter, escape or a tap elsewhere takes it away.
//
// A field that is high enough for two lines wraps its text. What code writes raises no events. A draft that an input method
// hasn't typed yet, as pinyin, is only shown: the field's text and its listener know nothing of it.
class TextField : public Widget {
public:
	// Sentences begin with a capital. A name, or what one searches for, is mostly written anew, as a number is: the first tap
	// chooses all of it.
	enum class Mode { any, numeric, sentences, name };
	static constexpr int unlimited = 999999;

	explicit TextField(Size size = {200, 40});
	~TextField() override;
	const char *kind() const override { return "TextField"; }

	void setString(const std::string &text);
	const std::string &getString() const { return text_; }
	void setPlaceHolder(const std::string &text);
	const Ref<Label> &getHint() const { return hint_; } // shows it; takes deferred texts too
	void setPlaceHolderColor(Color color);
	void setPlaceHolderSize(double size); // 0: as the text
	const Ref<Label> &getLabel() const { return label_; }
	void setFont(std::string_view name, double size);
	void setFontSize(double size);
	void setFontColor(Color color);
	void setHAlign(int side); // -1 left, 0 centre, 1 right
	int getHAlign() const { return side_; }
	void setMaxLength(int characters);
	int getMaxLength() const { return maxLength_; }
	void setInputMode(Mode mode) { mode_ = mode; }
	Mode getInputMode() const { return mode_; }
	void setPassword(bool password);
	bool isPassword() const { return password_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;

	void openKeyboard();
	void closeKeyboard();
	void chooseAll(); // the next key replaces or removes it
	bool isKeyboardOpen() const { return open_; }

	// One listener: what the player has done.
	void addTextFieldEventListener(std::function<void(TextField &, TextFieldEvent)> callback) { callback_ = std::move(callback); }

protected:
	virtual void tellText(TextFieldEvent event);
	virtual void onReturn() { closeKeyboard(); }
	void onTouch(TouchPhase phase, const Touch &touch) override;
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	void onExit() override { closeKeyboard(); }
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<TextField>(); }
	void copyTo(Node &copy) const override;

private:
	bool key(const KeyEvent &event);
	void insert(const std::string &typed);
	void erase(size_t from, size_t to);
	void edited(std::u32string text, size_t caret, TextFieldEvent event);
	void show();
	void place();
	bool wraps() const;
	std::vector<Point> carets() const; // the lower end of each place that it can have, in the field
	Point caretPlace() const;
	size_t caretAt(Point inField) const;
	void stepCaret(int side);
	size_t draftAt() const;
	std::string shown() const;

	std::string text_;
	std::u32string draft_; // underlined at the caret, or in place of a text that is chosen whole
	Ref<Node> area_;       // what is seen of the label
	Ref<Label> label_, hint_;
	std::function<void(TextField &, TextFieldEvent)> callback_;
	Color color_;
	double fontSize_ = 20, placeHolderSize_ = 0;
	int maxLength_ = unlimited, side_ = -1;
	Mode mode_ = Mode::any;
	bool password_ = false, open_ = false, isAllChosen_ = false;
	size_t caret_ = 0; // characters before it
	double blinked_ = 0;
	Scheduler::Handle blinking_ = 0;
};

} // namespace engine
