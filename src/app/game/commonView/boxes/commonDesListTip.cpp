#include "app/game/commonView/boxes/commonDesListTip.h"

#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/layout/Container.h"

namespace game {

const Screen<commonDesListTip> commonDesListTipScreen{"commonDesListTip"};

commonDesListTip::Args commonDesListTip::Args::from(const Value &data)
{
	Args args{.arrowShift = {data["arrowShiftX"].toReal(), data["arrowShiftY"].toReal()}};
	for (const Value &line : data["descList"].items())
		args.descList.push_back({line["desc"], line["descParam"], line["descStyles"]});
	if (data["objCountScaleY"])
		args.objCountScaleY = data["objCountScaleY"].toReal();
	return args;
}

commonDesListTip::commonDesListTip(Node &layout) : basePanel(layout)
{
	beTip();
	nodeDes->setVisible(false);
}

void commonDesListTip::onInit(const Args &args)
{
	args_ = args;
	for (const Ref<Node> &row : std::exchange(rows_, {}))
		row->removeFromParent();
	for (const Line &line : args.descList) {
		Ref<Node> row = nodeDes->clone();
		row->setVisible(true);
		nodeTips->addChild(row);
		rows_.push_back(row);
		auto labDesc = childOf<Label>(*row, "labDesc");
		ZadaDChangeTextToHtml(labDesc);
		labDesc->setString(i18n_rich_html(line.desc, line.descParam, line.descStyles));
		forceDoLayout(*row);
	}
	forceDoLayout(*nodeTips);
}

void commonDesListTip::adjustTips(Node &control)
{
	placeTips(*nodeTips, *child("sp_direction"), control, args_.arrowShift, args_.objCountScaleY);
}

} // namespace game
