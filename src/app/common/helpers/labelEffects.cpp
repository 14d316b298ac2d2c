#include "app/common/helpers/labelEffects.h"

#include "app/common/helpers/richText.h"
#include "engine/text/Fonts.h"

namespace game {

constexpr const char *underline = "__underline";

void ZadaDShowOutlLine(Label &label, Color color, double size)
{
	label.enableOutline(color, size);
}
void ZadaDShowShadow(Label &label, Color color, Point offset, double blur)
{
	label.enableShadow(color, offset, blur);
}
void ZadaDHideEffect(Label &label)
{
	label.disableEffect();
}
void setButtonTitleOutline(Button &btn, Color color)
{
	ZadaDShowOutlLine(*btn.getTitleRenderer(), color);
}

void ZadaDSetGlobalTextFontType(int type)
{
	if (type != TextFontType::Custom)
		fonts().setDefaultFont({});
}
void ZadaDSetGlobalTextFontName(const std::string &fontName)
{
	fonts().setDefaultFont(fontName);
}

Ref<DrawNode> ZadaDDrawTextUnderLine(Label &label, const UnderLine &line)
{
	constexpr double above = 2;
	Ref<DrawNode> drawn(dynamic_cast<DrawNode *>(label.childByName(underline).get()));
	if (!drawn) {
		drawn = make<DrawNode>();
		label.addChild(drawn, -10, underline);
	}
	drawn->setVisible(true);
	drawn->clear();
	drawn->line(line.from.value_or(Point{0, above}), line.to.value_or(Point{label.getContentSize().width, above}), line.color,
				line.width);
	return drawn;
}

void ZadaDHideTextUnderLine(Label &label, bool isRemove)
{
	Ref<Node> drawn = label.childByName(underline);
	if (drawn && isRemove)
		drawn->removeFromParent();
	else if (drawn)
		drawn->setVisible(false);
}

Ref<Label> ZadaDCreateGroupLabel(const GroupLabel &params)
{
	auto label = make<Label>();
	TextDefinition look;
	look.style.font = params.font;
	look.style.size = params.size;
	look.style.color = params.color;
	look.style.outline = params.outline.value_or(TextStyle::Line());
	look.style.shadow = params.shadow;
	look.hAlign = params.align;
	look.vAlign = params.valign;
	look.dimensions = params.dimensions;
	look.overflow = params.overflow;
	look.wrap = params.isWrapEnabled;
	label->setDefinition(look);
	label->setString(params.text);
	if (params.position)
		label->setPosition(*params.position);
	return label;
}

Ref<Label> TextUtil::change2GroupLabel(Label &label, const std::string &text)
{
	auto made = make<Label>();
	made->setDefinition(label.getDefinition());
	made->setString(text);
	made->setAnchorPoint(label.getAnchorPoint());
	made->setPosition(label.getPosition());
	if (Node *parent = label.getParent())
		parent->addChild(made, 0, label.getName());
	label.removeFromParent();
	return made;
}

void TextUtil::change2HtmlText(Label &label)
{
	ZadaDChangeTextToHtml(label);
}

} // namespace game
