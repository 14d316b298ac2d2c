#include "app/game/battleChapterView/ChapterMapLeftDownArea.h"

#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CdDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleChapterView/ChapterMapView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

constexpr std::pair<const char *, int> systems[] = {{"nodeMission", SystemDef::SystemID::CHAPTER_MISSION},
													{"nodeChat_Mission", SystemDef::SystemID::CHAT},
													{"nodeNoviceTrain", SystemDef::SystemID::NOVICE_TRAIN}};

void ChapterMapLeftDownArea::init(ChapterMapView &screen)
{
	screen_ = &screen;
	auto button = child<Button>("btnFreeSweep");
	button->setActionTarget(child("nodeFreeSweep"));
	HintButton::extend(button, gHintType::CHAPTER_BATTLE_FREE_SWEEP);
	button->setClickCallback([this] { onClick_btnFreeSweep(); });
	time_->setInfo(CdDef::FREE_SWEEP);
	for (auto &[place, systemID] : systems)
		child(place)->as<mainBtn>()->initData(mainUIRead::getCfg(systemID));
}

void ChapterMapLeftDownArea::updateSystems()
{
	for (auto &[place, systemID] : systems)
		child(place)->setVisible(ctrl<SystemUnlockCtrl>().isUnlock(systemID) &&
								 (!isShowSection_ || systemID == SystemDef::SystemID::CHAT));
	auto &missions = ctrl<MissionChapterCtrl>();
	if (!missions.canShow())
		child("nodeMission")->setVisible(false);
	child("roomBelow")->setVisible(!isShowSection_ || missions.getHasTaskTip()); // for the tabs, or the bubble at the way back
	forceDoLayout(node);
}

void ChapterMapLeftDownArea::showSection(bool shows)
{
	isShowSection_ = shows;
	updateSystems();
}

void ChapterMapLeftDownArea::onMessageListener()
{
	for (const char *changed : {"MESSAGE_FREE_SWEEP_UPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_TRADE_SUBSCRIBE_UPDATE",
								"MESSAGE_CHAPTER_DATA_SYNC"})
		listen(changed, [this] { updateFreeSweepNum(); });
	for (const char *changed : {"MESSAGE_MAINCHAPTERMISSION_SYNC", "MESSAGE_MAINCHAPTERMISSION_TASK_UPDATE",
								"MESSAGE_SYSTEM_UNLOCK", "MESSAGE_SYSTEM_UNLOCK_SYNC"})
		listen(changed, [this] { updateSystems(); });
	updateFreeSweepNum();
	updateSystems();
}

void ChapterMapLeftDownArea::updateFreeSweepNum()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	bool isOpen = campaign.isUnlockFreeSwee(); // with a subscription
	child("nodeFreeSweep")->setVisible(campaign.isShowFreeSwee() && (isOpen || !lacksStore(SystemDef::SystemID::SUBSCRIBE)));
	forceDoLayout(node);
	UIUtil::SetHSL(*child("nodeFreeSweep"), isOpen ? UIUtil::Hsl{} : UIUtil::Hsl{0, -90, 0}, true);
	Value count = Value::table({{"num1", campaign.getFreeSwee()}, {"num2", campaign.getMaxFreeSwee()}});
	child("iconLockSweep")->setVisible(!isOpen);
	setLocalString(child<Label>("textCount"), isOpen ? i18nt(140032, count) : i18nt("free_sweeps"));
	child("textTime")->setVisible(isOpen && !campaign.isMaxFreeSwee());
	if (!campaign.isMaxFreeSwee())
		time_->start();
}

void ChapterMapLeftDownArea::onClick_btnFreeSweep()
{
	if (!ctrl<ChapterBattleCtrl>().isUnlockFreeSwee()) {
		auto subscribe = [] {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::SUBSCRIBE, Value::table({{"isJumpToView", true}}));
		};
		showCommonMsgTip(*this, {.msg = i18nt(130087), .callBack = subscribe});
		return;
	}
	int sectionID = ctrl<ChapterBattleCtrl>().getFirstPassSweepSection(screen_->getCurMapType());
	if (!sectionID)
		return ZadaDShowMsgTip(i18nt(449033));
	for (const ItemInfo &cost : ChapterBattleCtrl::getChallengeNeed(sectionID))
		if (getResourceOrItemNum(cost.id) < cost.count)
			return ZadaDShowInsufficientTips(cost.id, cost.count);
	screen_->setJumpParam(Value::table({{"chapterID", mainSectionRead::getChapter(sectionID)}, {"sectionID", sectionID}}));
}

} // namespace game
