#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// Somebody whom the player has met. isGet: shares the royal life.
struct Beauty {
	int64_t partnerID = 0;
	bool isGet = false;
	int sex = 0, intimateLv = 1; // SexEnum; how close they are
	int64_t intimateExp = 0, curFavor = 0;
	int lookID = 1, senceID = 1; // what they wear, and where they are shown; 1: as ever
	FIELDS(partnerID, isGet, sex, intimateLv, intimateExp, curFavor, lookID, senceID)
};

// The player's partners, and what they look like: man or woman, as the player likes.
class BeautyCtrl : public CtrlBase {
public:
	int getPartnerOriginalSex() const; // of those whom the player hasn't met yet
	int getPartnerSex(int64_t partnerID) const;
	std::optional<Beauty> getBeautyInfoByID(int64_t partnerID) const; // nothing: no partner of the player's
	std::vector<Beauty> getBeautyList() const;                        // all partners, the closest first
	// Sex: 0 as the player knows them.
	Value getBeautyAvatarCfg(int64_t partnerID, int sex = 0) const; // {avatarID, headL, headS, halfBody}
	Value getPartnerLookCfgData(int64_t partnerID, const std::string &field,
								int sex = 0) const;  // "name", "introduce": texts' ids
	void reqPartnerSex(int64_t partnerID, int sex);  // SexEnum; also of somebody whom the player hasn't met yet
	double getRestoreMaxTimeEx() const { return 0; } // seconds until the player has the strength to meet them again

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &content);

	std::map<int64_t, Beauty> beauties_;
};

} // namespace game
