#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

namespace engine {
class Label;
class Sprite;
} // namespace engine

namespace game {

// Shows a deferred text (i18nt) on a label, and again when the language changes:
//
//	setLocalString(child<Label>("txtTime"), i18nt(450052, {{"hour", 3}}));
//
// The label follows the language until it gets another text, even a plain one.
class LocalizedLabel : public View {
public:
	explicit LocalizedLabel(Node &label);
	void setLocalString(const Value &record, bool isUpper = false); // letters a to z in capitals
	const Value &localargs() const { return localargs_; }

private:
	bool onSetString(const std::string &text) override;
	void registerMessage();
	void updateString();
	void show(std::string text);

	Label &label_;
	Value localargs_;
	std::string plain_;
	bool isUpper_ = false, isRegistered_ = false, isShowing_ = false;
};

void setLocalString(Label &label, const Value &record, bool isUpper = false); // a plain text stays in any language
inline void setLocalString(const Ref<Label> &label, const Value &record, bool isUpper = false)
{
	setLocalString(*label, record, isUpper);
}

// The same for a picture whose name depends on the language.
class LocalizedSprite : public View {
public:
	explicit LocalizedSprite(Node &sprite);
	void setLocalSpriteFrame(const Value &record, bool ignoreSize = true); // true: takes the picture's size

private:
	void onExit() override;
	void updateFrame();

	Sprite &sprite_;
	Value localargs_;
	bool ignoreSize_ = true, isRegistered_ = false;
};

void setLocalSpriteFrame(const Ref<Sprite> &sprite, const Value &record, bool ignoreSize = true);

} // namespace game
