#pragma once

#include "app/game/gameFlow/mgr/GameMgr.h"

namespace game {

// In which country the client is, as the announcement service sees it. Older parts of the game ask for it; newer ones read
// PlayerBaseCtr::getCountryStr().
class MultiClientInitialize : public MgrBase {
public:
	~MultiClientInitialize() override;

	void recordClientCountry();                   // asks; the answer comes into client_country
	static void judgeUserIsOnline2CallSDK2Push(); // asks the server for its time, which tells whether it is there
	std::string client_country;                   // "unknow" until the service has told, "" before it was asked

private:
	void s1() override;
};

extern MultiClientInitialize *multiClientInitialize;

std::string ZadaDGetNoticeURL(); // of the announcement service; "": there is none

} // namespace game
