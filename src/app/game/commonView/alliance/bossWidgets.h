#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "engine/node/View.h"

// What the raid boss's screens share. They find nodes of the same names in their layouts.
namespace game::allianceBoss {

// Who he is: imgBossAvatar, labBossName, imgIconCamp, imgRare, and a star in layoutIcon for each step of difficulty.
void showBoss(const View &on, int bossID);
void showHealth(const View &on, int bossID, int64_t leftHp); // progressbarBlood, labBlood
void showOutcome(const View &on, int bossStatus);            // labStatus: he has fallen, or he has fled; else nothing
void countDown(const View &on, const char *label);           // to the end of the present state

// A member with the damage that he has done: labRank, labName, labNum; nodePlayerHead and btnPlayerDetail where there are any.
class DamageRow : public View {
public:
	using Record = AllianceBossCtrl::Damage;
	using View::View;
	void init(const Record &damage, int);
};
void showDamages(const View &on,
				 const std::vector<AllianceBossCtrl::Damage> &damages); // scrollDamage, _damageRow, labNoDamageInfos

} // namespace game::allianceBoss
