#include "app/game/academy/AcademyAutoView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AcademyAutoView> academyAutoViewScreen{"AcademyAutoView"};

AcademyAutoView::AcademyAutoView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnComfirm")->setClickCallback([this] {
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::LIBRARY);
		closePanel(); // it would stand above the library
	});
}

// Two heroes a row; the box grows with them. Their bars fill one after another.
void AcademyAutoView::onInit(const Args &)
{
	constexpr double rowHeight = 100, around = 260, step = 0.02;
	constexpr size_t perRow = 2;
	std::vector<AcademyCtrl::Over> over = ctrl<AcademyCtrl>().getOfflineReward();
	int64_t away = ctrl<AcademyCtrl>().getOfflineTime();
	ctrl<AcademyCtrl>().resetOfflineReward(); // told once
	Ref<Label> lblTips = child<Label>("lblTips");
	constexpr int64_t day = 24 * 3600;
	setLocalString(lblTips, away >= 2 * day ? i18nt("academy_away_days", {{"day", away / day}})
											: i18nt(770157, {{"hour", away / 3600}, {"min", away % 3600 / 60}}));

	double list = rowHeight * static_cast<double>((over.size() + perRow - 1) / perRow) + 12;
	Ref<Node> main = child("nodeMain"), frame = child("spFrame");
	main->setContentSize(main->getContentSize().width, around + list + lblTips->getContentSize().height);
	frame->setContentSize(frame->getContentSize().width, list);

	Ref<ScrollView> scroll = child<ScrollView>("scrollView");
	scroll->setTouchEnabled(false);
	auto grow = [step](academy::RewardCell &cell, const AcademyCtrl::Over &, int k) {
		cell.node.after(step * k * (k + 1) / 2, [&cell] { cell.runAnimation(); });
	};
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<academy::RewardCell>(child("nodeAcademyReward"), over, grow),
														 {.columns = perRow, .cellSize = Size{268, rowHeight}});
}

} // namespace game
