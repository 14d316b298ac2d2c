/*
 * Goes through the scene five times a second and logs label texts not met before, with the panel
 * they stand on.
 */
#include "app/play/Reader.h"

#include "app/common/ui/basePanel.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

namespace game {

void Reader::begin()
{
	constexpr double often = 0.2;
	director().scheduler().schedule(scope_, [this](double) { read(director().scene(), {}); }, often);
}

void Reader::read(const Node &in, const std::string &screen)
{
	for (const Ref<Node> &child : in.getChildren()) {
		// What lies below an invisible node is skipped as well.
		if (!child->isVisible())
			continue;
		auto view = child->has<basePanel>();
		// The nearest panel above a text names it; children inherit this.
		std::string on = view ? view->_name : screen;
		// Texts of digits and signs alone, like "4,900/5,000", are left out.
		if (auto label = dynamic_cast<const Label *>(child.get()))
			if (std::string text = label->getString();
				text.find_first_not_of("0123456789.,/%+x: ") != text.npos && read_.insert(text).second)
				log("reads on " + on + ": " + text);
		read(*child, on);
	}
}

} // namespace game
