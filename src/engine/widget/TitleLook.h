#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"

#include <optional>

namespace engine {

// Gives a button's title another colour, without an edge, while the button is disabled: a chosen tab is bright.
class TitleLook : public View {
public:
	using View::View;
	Color disabled;

	void show(Label &title, bool isDisabled)
	{
		if (isDisabled == usual_.has_value())
			return;
		TextDefinition definition = title.getDefinition();
		if (isDisabled) {
			usual_ = definition.style;
			definition.style.color = disabled;
			definition.style.outline = {};
			definition.style.shadow.reset();
		} else {
			definition.style.color = usual_->color;
			definition.style.outline = usual_->outline;
			definition.style.shadow = usual_->shadow;
			usual_.reset();
		}
		title.setDefinition(definition);
	}

protected:
	void onClone(Node &copy) const override
	{
		auto look = copy.as<TitleLook>();
		look->disabled = disabled;
		look->usual_ = usual_;
	}

private:
	std::optional<TextStyle> usual_; // while another one shows
};

} // namespace engine
