/*
 * Shows a feature's rules as a title over a scrolling column of paragraphs. showDescription()
 * looks up the configured row through getDescription(), which turns it into Args and names the
 * view to open; without a name nothing is shown. onInit() then builds one label for each
 * paragraph, and the callback from setHandle() runs when the panel is left.
 */
#include "app/game/commonView/boxes/DescriptionView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/recoveryRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/util/nodes.h"
#include "app/constdef/introduceDef.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

#include <stdexcept>

namespace game {

const Screen<DescriptionView> descriptionViewScreen{"DescriptionView"};

DescriptionView::Args DescriptionView::Args::from(const Value &data)
{
	Args args{data["title"], {}, {}};
	// A paragraph is either a text's id or a table with the id under "des": 12 and {des = 12} both
	// add 12. Those marked isAboutGoods are left out where there is no store.
	for (const Value &paragraph : data["text"].items())
		if (!paragraph["isAboutGoods"] || hasStore())
			args.text.push_back(paragraph.isTable() && paragraph.has("des") ? paragraph["des"] : paragraph);
	return args;
}

DescriptionView::DescriptionView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	// Serves only as the pattern that onInit() clones; each clone has to be made visible again.
	child("txtPart")->setVisible(false);
}

void DescriptionView::onInit(const Args &data)
{
	if (data.isHidePrePanel)
		setIsHidePrePanel(*data.isHidePrePanel);
	setLocalString(child<Label>("txtTitle"), i18nt(data.title));
	Ref<Container> parts = child<Container>("colParts");
	// Otherwise a second onInit() would add its paragraphs below the old ones.
	parts->removeAllChildren();
	for (const Value &id : data.text) {
		Ref<Label> part(static_cast<Label *>(child("txtPart")->clone().get()));
		part->setVisible(true);
		parts->addChild(part);
		setLocalString(part, i18nt(id));
	}
	Ref<ScrollView> scroll = child<ScrollView>("scrollText");
	// Needs all paragraphs in place, as the column is fitted to them; only then does the top have
	// its final position.
	UIUtil::fitColumn(*scroll, *parts);
	scroll->jumpToTop();
}

void DescriptionView::onExitPanel()
{
	// Taken out before the call, so it runs once, and a callback set meanwhile isn't lost.
	if (auto closed = std::exchange(closed_, {}))
		closed();
}

DescriptionManager::Description DescriptionManager::getDescription(int introduceID)
{
	Value row = recoveryRead::getIntroduceCfg(introduceID);
	if (!row)
		throw std::runtime_error("No [" + std::to_string(introduceID) + "] records configured");
	Description found;
	if (introduceID != introduceDef::SystemIntroduceType::NONE)
		found.data =
			DescriptionView::Args::from(Value::table({{"title", row["introduceTitle"]}, {"text", row["introduceDescrible"]}}));
	// Other types keep an empty view, for which showDescription() returns an empty reference.
	// Callers have to expect that.
	if (row["introduceType"].toInt() == introduceDef::IntroduceType::COMMONINTRODUCE)
		found.view = Screen<DescriptionView>::nameOf();
	return found;
}

ViewRef<DescriptionView> showDescription(int introduceID, std::optional<bool> isHidePrePanel)
{
	auto found = DescriptionManager::getDescription(introduceID);
	if (found.view.empty())
		return {};
	found.data.isHidePrePanel = isHidePrePanel;
	return gUIMgr->show<DescriptionView>(found.data);
}

} // namespace game
