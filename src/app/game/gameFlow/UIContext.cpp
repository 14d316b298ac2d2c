#include "app/game/gameFlow/UIContext.h"

#include "app/common/gameMessageManager.h"
#include "engine/base/Log.h"

#include <chrono>

namespace game {

UIContext *gUIContext = nullptr;
bool gIsGameInFront = true;

namespace {

constexpr int GOTO_FOREG_GROUD = 1, GOTO_BACK_GROUD = 2;

double wallSecond()
{
	using namespace std::chrono;
	return static_cast<double>(duration_cast<seconds>(system_clock::now().time_since_epoch()).count());
}

} // namespace

void UIContext::onEnterForeground()
{
	if (isStopped() || std::exchange(gIsGameInFront, true))
		return;
	engine::log("the game is in front again");
	enterForegroundTime_ = wallSecond();
	tell(GOTO_FOREG_GROUD);
	if (updateInputTime)
		updateInputTime();
}

void UIContext::onEnterBackground()
{
	if (isStopped() || !std::exchange(gIsGameInFront, false))
		return;
	engine::log("the game is in the background");
	enterBackGroudTime_ = wallSecond();
	tell(GOTO_BACK_GROUD);
}

void UIContext::tell(int groundType)
{
	if (onBFChange)
		onBFChange(groundType);
	send("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", {{"groudType", groundType}});
}

} // namespace game
