#include "app/common/Cd/LiveText.h"

#include "app/common/helpers/effects.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/text/Label.h"

namespace game {

LiveText::LiveText(Node &label) : View(label)
{
	turnHourglassBeside(label);
	node.schedule([this](double) { refresh(); }, 1);
}

void LiveText::show(std::function<Value()> text)
{
	text_ = std::move(text);
	refresh();
}

void LiveText::refresh()
{
	if (Value text = text_ ? text_() : Value())
		setLocalString(Ref<Label>(&dynamic_cast<Label &>(node)), text);
}

} // namespace game
