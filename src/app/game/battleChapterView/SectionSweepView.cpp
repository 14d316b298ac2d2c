#include "app/game/battleChapterView/SectionSweepView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {


const Screen<SectionSweepView> screen{"SectionSweepView"};
const Screen<SectionSweepFreeView> freeScreen{"SectionSweepFreeView"};

SectionSweepView::SectionSweepView(Node &layout, bool isFree) : touchPanel(layout), isFree_(isFree)
{
	setIsHidePrePanel(false);
	child<Button>("btnReduce")->setClickCallback([this] { updateSweep(std::max(1, count_ - 1)); });
	child<Button>("btnAdd")->setClickCallback([this] { updateSweep(std::min(std::max(1, sweepMax_), count_ + 1)); });
	child<Button>("btnDefine")->setClickCallback([this] { onBtnDefine(); });
	editBox->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
		if (event == EditBoxEvent::changed)
			onEdit();
	});
	sliderSweep->addSliderEventListener([this](Slider &slider, SliderEvent) { updateSweep(int(slider.getFraction() * sweepMax_ + 0.001)); });
}

void SectionSweepView::onMessageListener()
{
	listen("MESSAGE_PVE_SWEEP", [this] {
		child<Button>("btnDefine")->setTouchEnabled(true);
		updateSweepMax();
	});
	for (const char *changed : {"MESSAGE_PVE_STAMTAIN_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_FREE_SWEEP_UPDATE"})
		listen(changed, [this] { updateSweepMax(); });
}

void SectionSweepView::onInit(const Args &args)
{
	sectionID_ = args.sectionID;
	setLocalString(child<Label>("txtTitle"), i18nt(isFree_ ? 120058 : 100016));
	setLocalString(child<Label>("labSection"), i18nt(mainSectionRead::getName(sectionID_)));
	child<Button>("btnDefine")->setTouchEnabled(true);
	updateSweepMax(true);
}

void SectionSweepView::updateSweepMax(bool init)
{
	if (!sectionID_)
		return;
	sweepMax_ = ctrl<ChapterBattleCtrl>().getSweepMax(sectionID_, isFree_);
	updateSweep(init ? 1 : std::min(count_, sweepMax_));
}

void SectionSweepView::updateSweep(int count)
{
	count_ = std::max(1, count);
	if (editBox->getString() != std::to_string(count_))
		editBox->setString(std::to_string(count_));
	sliderSweep->setFraction(sweepMax_ > 0 ? std::min(1.0, double(count_) / sweepMax_) : 1);
	int place = 0;
	for (const ItemInfo &one : ChapterBattleCtrl::getSweepCost(sectionID_, isFree_)) {
		std::string number = std::to_string(++place);
		if (place > 2)
			break;
		int64_t total = one.count * count_, has = ResourceHelper::GetResourceValue(one);
		child<Sprite>("iconCostRes" + number)->setSpriteFrame(ResourceHelper::GetResourceImg(one), false);
		auto label = child<Label>("labelCostRes" + number);
		label->setString(std::to_string(total) + " / " + std::to_string(has));
		label->setFontModelName(has < total ? "106_JINGSHI" : "09_CHANGGUI");
	}
}

// What isn't a number goes back to the last one.
void SectionSweepView::onEdit()
{
	std::string typed = editBox->getString();
	if (typed.find_first_not_of("0123456789") != std::string::npos)
		editBox->setString(std::to_string(count_));
	else if (!typed.empty())
		updateSweep(int(std::min<int64_t>(std::max(1, sweepMax_), Value(typed.substr(0, 9)).toWhole())));
}

void SectionSweepView::onBtnDefine()
{
	for (const ItemInfo &one : ChapterBattleCtrl::getSweepCost(sectionID_, isFree_))
		if (ResourceHelper::GetResourceValue(one) < one.count * count_) {
			ZadaDShowMsgTip(i18nt(130048, {{"name", i18nt(ResourceHelper::getName(one))}}));
			return;
		}
	child<Button>("btnDefine")->setTouchEnabled(false); // until the server has answered
	ctrl<BattleBaseCtrl>().reqSweep(sectionID_, count_, isFree_);
}

} // namespace game
