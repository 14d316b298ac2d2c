#pragma once

#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/Pattern.h"

#include <charconv>

namespace game {

// Where the game is rated. On Apple's phones that is the form for a review; those of before system 11 only know the page with all
// reviews.
inline std::string ratingPage(bool isApple, std::string_view system)
{
	if (!isApple)
		return gSDKMgr->getDownloadURL();
	double version = 0;
	if (auto number = engine::findPattern(system, "%d+.%d+"))
		std::from_chars(system.data() + number->begin, system.data() + number->end, version);
	const std::string &page = version >= 11 ? gSvrConfig->ratingPage : gSvrConfig->reviewsPage;
	return page.empty() ? gSDKMgr->getDownloadURL() : page;
}

} // namespace game
