/*
 * Asks the announcement service for the client's country and has the server asked for its time. s1
 * puts the object into the global pointer, and the destructor takes it out again. The country
 * arrives later in a callback, so readers see a placeholder until then.
 */
#include "app/game/gameFlow/sdk/multiClientInitialize.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/gModuleMgr.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/net/Http.h"

namespace game {

MultiClientInitialize *multiClientInitialize = nullptr;

const Manager<MultiClientInitialize> multiClientInitializeEntry{"multiClientInitialize", Stage::BEFORE};

MultiClientInitialize::~MultiClientInitialize()
{
	// Another object may have taken the pointer since, so it is cleared only while it still points
	// to this one.
	if (multiClientInitialize == this)
		multiClientInitialize = nullptr;
}

void MultiClientInitialize::s1()
{
	multiClientInitialize = this;
}

std::string ZadaDGetNoticeURL()
{
	return gSvrConfig->announcePage;
}

void MultiClientInitialize::recordClientCountry()
{
	client_country = "unknow";
	std::string address = ZadaDGetNoticeURL();
	if (address.empty())
		return;
	address += "?kid=" + ZadaDConfigGet("Game:LoginView:setKingdomID-integer").toText() +
			   "&language=" + urlEncode(gConfig->getLanguage());
	http().send(*this, {.url = address}, [this](const HttpAnswer &answer) {
		// A status other than 200 or an answer without a country leaves "unknow" in place.
		Value country = Json::decode(answer.text).value["country"];
		if (answer.status == 200 && country)
			client_country = country.toText();
	});
}

void MultiClientInitialize::judgeUserIsOnline2CallSDK2Push()
{
	Value time = gModuleMgr::getObject("gametop")["playertop_"]["getModule"];
	if (time)
		time.call({"timeCtrl"})["getServerTimeReq"].call({Value::table({{"checkServerIsOK4SDKCallBack", true}})});
}

} // namespace game
