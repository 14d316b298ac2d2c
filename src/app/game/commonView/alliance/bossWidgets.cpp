/*
 * Draws the raid boss, his health, the outcome, the countdown and the list of damages into
 * whatever layout is passed in. The functions keep no state and don't call each other, so a screen
 * can use just those whose nodes it has. Boss figures come from the config readers and
 * AllianceBossCtrl, while the caller supplies the id, health, status and damages.
 */
#include "app/game/commonView/alliance/bossWidgets.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/timeTrigger.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/AllianceEnum.h"

namespace game::allianceBoss {

void showBoss(const View &on, int bossID)
{
	// The id 0 stands for no boss: it hides nodeBoss and returns before any config is read.
	on.child("nodeBoss")->setVisible(bossID != 0);
	if (!bossID)
		return;
	// Picture, name and camp belong to the monster behind the boss, so its id is looked up first;
	// rarity and stars go by the boss's own id.
	int monsterID = allianceBossRead::boss_get_monsterIDOfBoss(bossID);
	on.child<Sprite>("imgBossAvatar")
		->setSpriteFrame(resourceRead::getAvatarHeadL(monsterStateRead::getMonsterAvatarID(monsterID)), false);
	setLocalString(on.child<Label>("labBossName"), i18nt(monsterStateRead::getName(monsterID)));
	on.child<Sprite>("imgIconCamp")
		->setSpriteFrame(gemRead::get_iconCamp(monsterStateRead::getCfg(monsterID)["faction"].toInt()), false);
	on.child("imgRare")->setVisible(AllianceBossCtrl::check_isRareBoss(bossID));
	UIUtil::showLimitedNumberNode(*on.child("layoutIcon"), allianceBossRead::boss_get_star(bossID));
}

void showHealth(const View &on, int bossID, int64_t leftHp)
{
	int64_t most = AllianceBossCtrl::maxHpOf(bossID);
	auto bar = on.child<ProgressBar>("progressbarBlood");
	bar->loadTexture(AllianceBossCtrl::check_isRareBoss(bossID) ? "progressbar_5" : "progressbar_4");
	// Worked out in floating point, so that small remainders still count: 2500 left of 10000 gives
	// 25, and 1 of 10000 gives 0.01 instead of 0.
	bar->setPercent(100.0 * double(leftHp) / double(most));
	on.child<Label>("labBlood")->setString(groupThousands(leftHp) + "/" + groupThousands(most));
}

void showOutcome(const View &on, int bossStatus)
{
	// For any status other than DOWN or FLEE nodeCombatEnd is hidden and labStatus keeps its
	// former text.
	bool isDown = bossStatus == AllianceBossStatusEnum::DOWN, isOver = isDown || bossStatus == AllianceBossStatusEnum::FLEE;
	on.child("nodeCombatEnd")->setVisible(isOver);
	if (isOver)
		setLocalString(on.child<Label>("labStatus"), i18nt(isDown ? 812038 : 812007));
}

void countDown(const View &on, const char *label)
{
	// The controller gives a length of time but the label wants an end, so the server's time is
	// added: 120 left at 5000 ends at 5120.
	on.child<Label>(label)->as<TimeText>()->startTimestamp(gTimeTrigger->serverTime() +
														   double(ctrl<AllianceBossCtrl>().getBossLeftTime()));
}

// Rank, name and damage are needed in each layout; the head and the detail button are used only
// where they are found.
void DamageRow::init(const Record &damage, int)
{
	child<Label>("labRank")->setString(std::to_string(damage.rank));
	child<Label>("labName")->setString(damage.nickname);
	child<Label>("labNum")->setString(groupThousands(damage.damage));
	if (auto head = node.find("nodePlayerHead"))
		UIUtil::updateHeadNode(*head, toRecord(damage));
	if (auto detail = node.find<Button>("btnPlayerDetail")) {
		detail->passDrags();
		// The uid is copied into the callback, because the record is only a reference and may be
		// gone by the time of the tap.
		detail->setClickCallback([uid = damage.uid] { gUIMgr->showBox<PlayerInfoView>({.uid = uid}); });
	}
}

void showDamages(const View &on, const std::vector<AllianceBossCtrl::Damage> &damages)
{
	on.child("labNoDamageInfos")->setVisible(damages.empty());
	// The list is updated for an empty vector too, alongside the label that says there is no
	// damage.
	on.child("scrollDamage")->as<commonAutoScrollList>()->updateScrollView(cellsOf<DamageRow>(on.child("_damageRow"), damages));
}

} // namespace game::allianceBoss
