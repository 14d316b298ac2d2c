#pragma once

#include "engine/text/TextPicture.h"
#include "engine/widget/Widget.h"

namespace engine {

// A text on the screen. Every setter lays the text out at once, so the size is right in the next line of
// code. Setting the same value again costs nothing.
//
// Its size is that of the text, or its dimensions where they are set. The text has a colour of its
// own, which the node's colour multiplies. Markup (setHtml) allows styled runs, pictures and taps; the game
// puts the pictures at the places from getMetaInfos(). A label takes touches like other widgets.
class Label : public Widget {
public:
	Label();
	explicit Label(std::string_view text, double size = 20, std::string_view font = {});
	~Label() override;
	const char *kind() const override { return "Label"; }

	// Views of the node are asked first (View::onSetString). What a view writes from inside that call
	// goes to the views after it and then to the label.
	void setString(const std::string &text);
	void __setString(const std::string &text) { setString(text); } // the one that localised texts go through
	const std::string &getString() const { return text_; }

	// A font of drawn digits (.fnt) brings its size and colours.
	void setFont(std::string_view name, double size);
	void setFontName(std::string_view name) { setFont(name, definition_.style.size); }
	void setFontSize(double size) { setFont(definition_.style.font, size); }
	const std::string &getFontName() const { return definition_.style.font; }
	double getFontSize() const { return definition_.style.size; }
	void setFontModelName(std::string_view name); // colour, size, line height and outline of the model; "NONE": none
	const std::string &getFontModelName() const { return model_; }
	void setTextColor(Color color);
	Color getTextColor() const { return definition_.style.color; }
	void setBold(bool bold);

	void setAlignment(HAlign horizontal, VAlign vertical);
	void setHAlign(HAlign horizontal) { setAlignment(horizontal, definition_.vAlign); }
	void setVAlign(VAlign vertical) { setAlignment(definition_.hAlign, vertical); }
	void setDimensions(Size dimensions); // width 0: as wide as the text; height 0: as high
	void setDimensions(double width, double height) { setDimensions(Size{width, height}); }
	Size getDimensions() const { return definition_.dimensions; }
	void setContentSize(Size size) override { setDimensions(size); }
	using Node::setContentSize;
	void setOverflow(Overflow overflow);
	Overflow getOverflow() const { return definition_.overflow; }
	void setWrap(bool wrap);
	void setLineSpacing(double points); // also negative
	void setLetterSpacing(double points);
	void setHtml(bool html);
	bool isHtml() const { return definition_.html; }

	void enableOutline(Color color, double width);
	void enableShadow(Color color, Point offset, double blur = 0);
	void enableGlow(Color color, double width = 3);
	void enableGradient(Color top, Color bottom);
	void enableUnderline(bool on = true);
	void enableStrike(bool on = true);
	void disableEffect();         // all of them
	void setDebugBounds(bool on); // shows how large the label is

	// Everything at once, with one layout.
	void setDefinition(const TextDefinition &definition);
	const TextDefinition &getDefinition() const { return definition_; }

	Size getTextSize() const { return layout_.size; }
	int getLineCount() const { return layout_.lines; }
	double getShrink() const { return layout_.scale; } // below 1 where the text had to get smaller

	// Markup: what stands where, in label pixels (points times the label scale factor).
	enum class RichEvent { before, after }; // of each layout
	void setRichListener(const Owner &owner, std::function<void(Label &, RichEvent)> listener);
	struct MetaInfo {
		TextElement element;
		Rect rect;
	};
	std::vector<MetaInfo> getMetaInfos() const;
	const TextElement *elementAt(Point inNode) const; // the tapped run or picture there; null: none

protected:
	void layOutAgain();
	virtual TextLayout compose() const;
	virtual void sizeChanged() { Node::setContentSize(layout_.size); } // the text has been laid out
	virtual Point textOrigin() const { return {}; }                    // where the text's block stands in the node
	const TextLayout &layout() const { return layout_; }
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<Label>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	template <class T> void change(T &field, const T &value);

	std::string text_, model_ = "NONE";
	TextDefinition definition_;
	TextLayout layout_;
	TextPicture picture_;
	std::pair<Owner::Life, std::function<void(Label &, RichEvent)>> listener_;
	bool bounds_ = false;
	size_t asked_ = 0; // how many views the running setString has asked
};

// The label of layouts: its size follows the text or, with adaptation off, stays as it is set, and the
// text is aligned in it.
class Text : public Label {
public:
	using Label::Label;
	const char *kind() const override { return "Text"; }

	void setAdapted(bool adapted);
	bool isAdapted() const { return adapted_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;

protected:
	void sizeChanged() override;
	Point textOrigin() const override;
	Ref<Node> makeClone() const override { return make<Text>(); }
	void copyTo(Node &copy) const override;

private:
	bool adapted_ = true;
};

// Runs of text one after the other, each with its own font, size and colour. Adapted to its text it has
// one line; with a size that is set it wraps at that width.
class RichText : public Text {
public:
	struct Element {
		int tag = 0;
		Color color;
		uint8_t opacity = 255;
		std::string text, font;
		double size = 16;
	};
	const char *kind() const override { return "RichText"; }
	void pushBackElement(Element element);
	void removeAllElements();
	const std::vector<Element> &getElements() const { return elements_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;

protected:
	TextLayout compose() const override;
	Ref<Node> makeClone() const override { return make<RichText>(); }
	void copyTo(Node &copy) const override;

private:
	std::vector<Element> elements_;
};

} // namespace engine
