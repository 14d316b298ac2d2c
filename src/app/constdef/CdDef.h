#pragma once

#include "engine/base/Enum.h"

// Cooldowns, by number or text. A prison trial's is PRISON plus its id; the three collections count from COLLECT_1.
namespace game::CdDef {

enum : int {
	VISIT_STA = 4,
	REPORT = 6,
	PARTNER = 7,
	PACKAGE_LUCK = 8,
	ALLIANCEIMPEACH = 9,
	PRISON = 100,
	PRISON_1,
	PRISON_2,
	PRISON_3,
	COLLECT_1 = 1001,
	COLLECT_2,
	COLLECT_3,
	PVE_STA = 10005,
	PVP_STA,
	BOSS_STA,
	FREE_SWEEP = 10014, // the resource's id
};

NAMED(PACKAGE);
NAMED(PACKAGE_EXTRA);
NAMED(PACKAGE_SKIN);
NAMED(GIFT);
NAMED(GIFT_EXTRA);
NAMED(ACTIVITYSIGN);
NAMED(ACTIVITYDUEL);
NAMED(ACTIVITY_PAYTOTAL);
NAMED(MONTHLYRACE);
NAMED(ALLIANCEPRESENT);

} // namespace game::CdDef
