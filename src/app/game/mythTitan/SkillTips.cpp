/*
 * Fills a tip with one block of title and description for each skill passed in, reading active and
 * passive skills from their own tables. The first block belongs to the layout and serves as the
 * pattern for the others. onInit settles texts and size and keeps the arguments; adjustTips uses
 * them afterwards to place the tip beside its anchor, so it must be called second.
 */
#include "app/game/mythTitan/SkillTips.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/layout/Container.h"

namespace game {

const Screen<SkillTips> skillTipsScreen{"SkillTips"};

SkillTips::SkillTips(Node &layout) : basePanel(layout)
{
	beTip();
}

void SkillTips::onInit(const Args &args)
{
	constexpr double usualWidth = 360, margins = 40;
	args_ = args;
	// Restores 360 + 40 = 400, as an earlier opening with canSetHeight may have left the box
	// narrower.
	if (!args.maxWidth)
		nodeTips->setContentSize(usualWidth + margins, nodeTips->getContentSize().height);
	Ref<Node> first = child("nodeSkill");
	// Walks a copy of the list, since removing a block changes the children themselves.
	for (const Ref<Node> &block : NodeList(nodeTips->getChildren())) // of an earlier opening
		if (block != first)
			block->removeFromParent();
	for (size_t i = 0; i < args.skillList.size(); i++) {
		const Skill &skill = args.skillList[i];
		bool isActive = skill.type == active;
		Value row = isActive ? skillRead::getSkillActiveCfgWithID(skill.id) : skillRead::getSkillPassiveCfgByID(skill.id);
		Ref<Node> block = first;
		if (i) {
			// The copy carries the first skill's texts, but both labels are overwritten below.
			block = first->clone();
			nodeTips->addChild(block);
		}
		setLocalString(childOf<Label>(*block, "labTitle"), i18nt(row["name"]));
		auto desc = childOf<Label>(*block, "labDesc");
		desc->setDimensions(args.maxWidth.value_or(usualWidth), args.notSetHeight ? desc->getContentSize().height : 0);
		setLocalString(desc, isActive ? skillRead::getSkillActiveShowDesc(skill.id, args.attack)
									  : skillRead::getSkillPassiveShowDesc(skill.id, args.attack));
	}
	if (args.canSetHeight) {
		// Measured after the texts are set, because the size depends on them.
		Size text = childOf<Label>(*first, "labDesc")->getContentSize();
		nodeTips->setContentSize(text.width + margins, text.height);
	}
	// Done at once, so that adjustTips finds the final size.
	forceDoLayout(*nodeTips);
}

void SkillTips::adjustTips(Node &anchor)
{
	placeTips(*nodeTips, *child("sp_direction"), anchor, args_.arrowShift, args_.objCountScaleY);
}

} // namespace game
