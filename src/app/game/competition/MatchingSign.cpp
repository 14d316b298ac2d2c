/*
 * Puts a loading sign over the screen during the search for an opponent, and decides when repeated
 * searches end.
 */
#include "app/game/competition/MatchingSign.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/LoadingDef.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"

namespace game {

void MatchingSign::show(bool isOn)
{
	constexpr double longest = 30;
	// A repeated show(true) leaves the running sign and its 30 seconds alone; show(false) closes
	// it even if isOn_ was false.
	if (isOn && !isOn_)
		gLoadingMgr->showLoading({.tag = LoadingDef::Tag::Matching, .loadingMsg = i18nt(490114), .timeOut = longest});
	else if (!isOn)
		gLoadingMgr->closeLoading(LoadingDef::Tag::Matching);
	isOn_ = isOn;
}

bool MatchingSign::givesUp(int attempts)
{
	constexpr int more = 5; // than the table says
	if (attempts < competitionRead::variable("searchCount").toInt() + more)
		return false;
	ZadaDShowMsgTip(i18nt(490082));
	return true;
}

} // namespace game
