#include "app/game/academy/AcademyBuildPreView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/JumpDef.h"
#include "app/game/academy/academyLevel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"

namespace game {

const Screen<AcademyBuildPreView> academyBuildPreViewScreen{"AcademyBuildPreView"};

AcademyBuildPreView::AcademyBuildPreView(Node &layout) : touchPanel(layout)
{
	btnSummom->setClickCallback([this] {
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::COUNCIL, Value::table({{"isOpenOverView", true}}));
		closePanel(); // it would stand above the council
	});
	btnUpLevel->setClickCallback([] { ctrl<AcademyCtrl>().reqAcademyLevelUp(); });
}

void AcademyBuildPreView::onMessageListener()
{
	listen("MESSAGE_ACADEMY_UP_LEV", [this] { initData(); });
}

// Rows of name and value; what is raised is green, with an arrow, and so is what can't be raised any more, with a word.
static void fillRows(const View &on, const std::string &row, const std::vector<academy::Attribute> &attributes,
					 bool isTop = false)
{
	for (size_t i = 0; i < attributes.size(); i++) {
		Ref<Node> place = on.child(row + std::to_string(i + 1));
		bool isUp = isTop || attributes[i].isRaised;
		setLocalString(View::childOf<Label>(*place, "labAttributeName"), i18nt(attributes[i].name));
		Ref<Label> value = View::childOf<Label>(*place, "labAttributeNum");
		value->setString(attributes[i].value);
		value->setFontModelName(isUp ? "42_ZENGYI" : "33_CHANGGUI");
		View::childOf<Node>(*place, "iconUp")->setVisible(isUp && !isTop);
		View::childOf<Node>(*place, "wordMax")->setVisible(isTop);
	}
}

void AcademyBuildPreView::initData()
{
	int level = ctrl<AcademyCtrl>().getCurrentAcademyLevel();
	auto need = academy::needOf(level + 1);
	int ready = need ? ctrl<CouncilCtrl>().getReachHeroNum(need->post) : 0;
	bool canRise = need && ready >= need->heroes;

	for (const char *name : {"nodeArrow", "nodeAttributeAfter", "labCurrent"})
		child(name)->setVisible(need.has_value());
	child("imgMax")->setVisible(!need);
	btnUpLevel->setVisible(canRise);
	btnSummom->setVisible(need && !canRise);

	setLocalString(child<Label>("labTitle"), i18nt(770104, {{"lv", level}}));
	fillRows(*this, "_nodeAttribute0", academy::attributesOf(level, level), !need);
	fillRows(*this, "_nodeNewAttribute0", academy::attributesOf(level + 1, level));
	setLocalString(child<Label>("labCondition"), need ? need->text() : i18nt(770147));
	setLocalString(child<Label>("labCurrent"), i18nt(770120, {{"num", ready}}));
}

} // namespace game
