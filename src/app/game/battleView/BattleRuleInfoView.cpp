/*
 * Two small panels that open over the battle and neither hide nor blur what lies under them. One
 * lists rules: Args::from reads the entries, onInit builds a row with icon and text for each, then
 * fits the box to them. The other shows its layout as it is and can tell where its picture stands
 * in the world.
 */
#include "app/game/battleView/BattleRuleInfoView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {


const Screen<BattleRuleInfoView> rules{"BattleRuleInfoView"};
const Screen<RestrainView> restrain{"RestrainView"};

BattleRuleInfoView::Args BattleRuleInfoView::Args::from(const Value &data)
{
	Args args;
	// An entry is a pair, [icon, text], counted from 1; the rows keep the order of the entries.
	for (const Value &entry : data["entries"].items())
		args.entries.push_back({entry.at(1).toWhole(), entry.at(2).toWhole()});
	return args;
}

BattleRuleInfoView::BattleRuleInfoView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
}

// The box is as high as its rows.
void BattleRuleInfoView::onInit(const Args &args)
{
	constexpr double leastText = 45, rowPad = 30, boxPad = 110;
	Ref<Node> rows = child("rules");
	rows->removeAllChildren();
	double height = 0;
	for (const Rule &rule : args.entries) {
		Ref<Node> row = loadLayout("battleRuleItem");
		rows->addChild(row);
		View::childOf<Sprite>(*row, "imgIcon")->setSpriteFrame(resourceRead::getIcon(rule.iconID), false);
		auto text = View::childOf<Label>(*row, "labText");
		setLocalString(text, i18nt(rule.descID));
		// A text 20 high counts as 45 and makes a row of 75. With a second row of 90 for a text of
		// 60, the box becomes 75 + 90 + 110 = 275 high.
		double needed = rowPad + std::max(leastText, text->getContentSize().height);
		row->setContentSize(row->getContentSize().width, needed);
		height += needed;
	}
	child("nodeMain")->setContentSize(child("nodeMain")->getContentSize().width, height + boxPad);
}

RestrainView::RestrainView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
}

Point RestrainView::guide_getImageRestrainWorldPos() const { return child("imgRestrain")->toWorld({0, 0}); }

} // namespace game
