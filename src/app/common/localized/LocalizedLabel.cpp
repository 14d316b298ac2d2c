#include "app/common/localized/LocalizedLabel.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Ribbon.h"
#include "engine/text/Label.h"

#include <stdexcept>

namespace game {

namespace {

constexpr const char *languageChanged = "MESSAGE_LOCALIZATION_CHANGED";

std::string inCapitals(std::string text)
{
	for (size_t sharp; (sharp = text.find("ß")) != text.npos;)
		text.replace(sharp, std::string_view("ß").size(), "SS");
	unsigned char before = 0;
	for (char &letter : text) {
		unsigned char code = letter;
		// in UTF-8 the letters from à to þ are a byte C3 and one from A0 to BE; B7 is the sign ÷
		bool isSmall = before == 0xc3 ? code >= 0xa0 && code <= 0xbe && code != 0xb7 : code >= 'a' && code <= 'z';
		if (isSmall)
			letter = static_cast<char>(code - 32);
		before = code;
	}
	return text;
}

// While the numbers of font models are shown: tells when the label has got another one.
struct FontModelWatch : View {
	using View::View;
	void watch(const Label &label, std::function<void()> changed)
	{
		node.unschedule(timer_);
		timer_ = node.schedule([&label, changed = std::move(changed), model = label.getFontModelName()](double) {
			if (label.getFontModelName() != model)
				changed();
		});
	}

private:
	Scheduler::Handle timer_ = 0;
};

} // namespace

LocalizedLabel::LocalizedLabel(Node &label) : View(label), label_(dynamic_cast<Label &>(label)) {}

void LocalizedLabel::setLocalString(const Value &record, bool isUpper)
{
	if (!record.isTable())
		throw std::runtime_error("[args] type error");
	localargs_ = record;
	isUpper_ = isUpper;
	updateString();
	registerMessage();
}

// For as long as it lives: screens that are kept come back in another language.
void LocalizedLabel::registerMessage()
{
	if (std::exchange(isRegistered_, true))
		return;
	listen(*this, languageChanged, [this](const Value &) {
		if (localargs_)
			updateString();
		else if (gTexts->isDebug)
			show(plain_);
	});
}

void LocalizedLabel::updateString()
{
	std::string text = i18nt_parse(localargs_).toText();
	show(isUpper_ ? inCapitals(std::move(text)) : std::move(text));
}

// For people who check texts, the number of the font model may stand before each: (12)Attack.
void LocalizedLabel::show(std::string text)
{
	if (gTexts->isDebug && gTexts->isShowTextMould) {
		const std::string &model = label_.getFontModelName();
		text.insert(0, "(" + (model == "NONE" ? "0" : model.substr(0, model.find('_'))) + ")");
		label_.as<FontModelWatch>()->watch(label_, [this] { localargs_ ? updateString() : show(plain_); });
	}
	isShowing_ = true;
	label_.setString(text);
	isShowing_ = false;
}

bool LocalizedLabel::onSetString(const std::string &text)
{
	if (isShowing_)
		return false;
	localargs_ = {};
	if (!gTexts->isDebug)
		return false;
	plain_ = text;
	registerMessage();
	show(text);
	return true;
}

namespace {

// Lists clone their cells: a copy follows the language as its original does. A title on a ribbon stands in capitals.
struct LocalizedCopies : View {
	using View::View;
	void onEnter() override
	{
		Value text = isUpper ? Value() : node.as<LocalizedLabel>()->localargs();
		if (text && dynamic_cast<engine::Ribbon *>(node.getParent()))
			setLocalString(dynamic_cast<Label &>(node), text, true);
	}
	void onClone(Node &copy) const override
	{
		auto original = const_cast<Node &>(node).as<LocalizedLabel>();
		if (original->localargs())
			setLocalString(dynamic_cast<Label &>(copy), original->localargs(), isUpper);
	}
	bool isUpper = false;
};

} // namespace

void setLocalString(Label &label, const Value &record, bool isUpper)
{
	if (!record.isTable())
		return label.setString(isUpper ? inCapitals(record.toText()) : record.toText());
	isUpper |= dynamic_cast<engine::Ribbon *>(label.getParent()) != nullptr;
	label.as<LocalizedLabel>()->setLocalString(record, isUpper);
	label.as<LocalizedCopies>()->isUpper = isUpper;
}

LocalizedSprite::LocalizedSprite(Node &sprite) : View(sprite), sprite_(dynamic_cast<Sprite &>(sprite)) {}

void LocalizedSprite::setLocalSpriteFrame(const Value &record, bool ignoreSize)
{
	if (!record.isTable())
		throw std::runtime_error("[args] type error");
	localargs_ = record;
	ignoreSize_ = ignoreSize;
	updateFrame();
	if (!std::exchange(isRegistered_, true))
		listen(*this, languageChanged, [this](const Value &) { updateFrame(); });
}

void LocalizedSprite::updateFrame()
{
	sprite_.setSpriteFrame(i18nt_parse(localargs_).toText(), ignoreSize_);
}

void LocalizedSprite::onExit()
{
	if (std::exchange(isRegistered_, false))
		gMessage->remove(*this);
}

void setLocalSpriteFrame(const Ref<Sprite> &sprite, const Value &record, bool ignoreSize)
{
	sprite->as<LocalizedSprite>()->setLocalSpriteFrame(record, ignoreSize);
}

} // namespace game
