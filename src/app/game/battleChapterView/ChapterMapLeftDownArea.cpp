#include "app/game/battleChapterView/ChapterMapLeftDownArea.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CdDef.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

void ChapterMapLeftDownArea::init(ChapterMapView &screen)
{
	screen_ = &screen;
	auto button = child<Button>("btnFreeSweep");
	button->setActionTarget(child("nodeFreeSweep"));
	button->setClickCallback([this] { onClick_btnFreeSweep(); });
	time_->setInfo(CdDef::FREE_SWEEP);
}

void ChapterMapLeftDownArea::onMessageListener()
{
	listen("MESSAGE_FREE_SWEEP_UPDATE", [this] { updateFreeSweepNum(); });
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { updateFreeSweepNum(); });
	updateFreeSweepNum();
}

void ChapterMapLeftDownArea::updateFreeSweepNum()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	Value count = Value::table({{"num1", campaign.getFreeSwee()}, {"num2", campaign.getMaxFreeSwee()}});
	child<Label>("textCount")->setString(i18n(140032, count));
	child("textTime")->setVisible(!campaign.isMaxFreeSwee());
	if (!campaign.isMaxFreeSwee())
		time_->start();
}

void ChapterMapLeftDownArea::onClick_btnFreeSweep()
{
	int sectionID = ctrl<ChapterBattleCtrl>().getFirstPassSweepSection(screen_->getCurMapType());
	if (!sectionID)
		return ZadaDShowMsgTip(i18nt(449033));
	screen_->setJumpParam(Value::table({{"chapterID", mainSectionRead::getChapter(sectionID)}, {"sectionID", sectionID}}));
}

} // namespace game
