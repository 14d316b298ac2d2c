#include "app/game/academy/AcademyLevelUpView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/academy/academyLevel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "engine/text/Label.h"

namespace game {

const Screen<AcademyLevelUpView> academyLevelUpViewScreen{"AcademyLevelUpView"};

void AcademyLevelUpView::onInit(const Args &)
{
	int before = ctrl<AcademyCtrl>().getLastAcademyLevel(), now = ctrl<AcademyCtrl>().getCurrentAcademyLevel();
	child<Label>("numBefore")->setString(std::to_string(before));
	child<Label>("numAfter")->setString(std::to_string(now));
	auto old = academy::attributesOf(before, now), risen = academy::attributesOf(now, before);
	if (old.empty() || risen.empty())
		return;
	for (size_t i = 0; i < risen.size(); i++) {
		Ref<Node> row = child("_bgAttribute0" + std::to_string(i + 1));
		setLocalString(childOf<Label>(*row, "labAttributeName"), i18nt(risen[i].name));
		childOf<Label>(*row, "labAttributeBefore")->setString(old[i].value);
		Ref<Label> after = childOf<Label>(*row, "labAttributeAfter");
		after->setString(risen[i].value);
		after->setFontModelName(risen[i].isRaised ? "42_ZENGYI" : "33_CHANGGUI");
	}
	setLocalString(child<Label>("labCondition"), academy::needOf(now)->text());
}

} // namespace game
