/*
 * Fills a title bar: writes the title if one is given, lets the back button close the parent panel
 * and the help button show a description.
 */
#include "app/game/commonView/controls/commonFramTitle.h"

#include "app/common/helpers/lookup.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const LayoutPart<commonFramTitle> part{"commonFramTitle"};

void commonFramTitle::init(basePanel &parent, const Value &title, std::optional<int> introduceID)
{
	if (title)
		setLocalString(child<Label>("txtTitle"), title.isNumber() ? i18nt(title) : title);
	child<Button>("btnBack")->setClickCallback([&parent] { parent.closePanel(); }); // the bar ends with its screen
	auto btnHelp = child<Button>("btnHelp");
	// Without an id the button is hidden, which keeps taps from the callback below, where the id
	// is dereferenced.
	btnHelp->setVisible(introduceID.has_value());
	btnHelp->setClickCallback([introduceID] { showDescription(*introduceID); });
}

} // namespace game
