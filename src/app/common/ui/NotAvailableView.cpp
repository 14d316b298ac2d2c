#include "app/common/ui/NotAvailableView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainUIRead.h"
#include "app/constdef/SystemDef.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<NotAvailableView> notAvailableViewScreen{"NotAvailableView"};

// "AllianceMainView" is the alliance: the words of the name without those that say that it is a screen.
static std::string systemName(const std::string &view)
{
	std::string name, word;
	auto take = [&] {
		if (!word.empty() && word != "View" && word != "Main" && word != "New")
			name += (name.empty() ? "" : " ") + word;
		word.clear();
	};
	for (char c : view) {
		if (std::isupper(static_cast<unsigned char>(c)) && !word.empty() &&
			!std::isupper(static_cast<unsigned char>(word.back())))
			take();
		word += c;
	}
	take();
	return name.empty() ? view : name;
}

NotAvailableView::NotAvailableView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnOk")->setClickCallback([this] { closePanel(); });
}

void NotAvailableView::onInit()
{
	auto systemID = SystemDef::getSysIDForViewName(_name);
	Value name = systemID ? mainUIRead::getBtnName(*systemID) : Value("");
	setLocalString(child<Label>("txtTitle"), name == Value("") ? Value(systemName(_name)) : name);
	setLocalString(child<Label>("txtMessage"), i18nt(160901));
}

} // namespace game
