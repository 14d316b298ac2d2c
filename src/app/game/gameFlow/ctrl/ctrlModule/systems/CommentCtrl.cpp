#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommentCtrl.h"

#include "app/common/ui/showWhenIdle.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"

namespace game {

const Controller<CommentCtrl> commentCtrlEntry{"CommentCtrl", Stage::EARLY};

constexpr int fromLevel = 8;

void CommentCtrl::setPopCondition(bool flag)
{
	if (flag && !isAsked_)
		showWhenIdle(*this, "CommentView");
	isAsked_ = true;
}

void CommentCtrl::reqComment(bool rated)
{
	request("comment", Value::table({{"rated", rated}}));
}

void CommentCtrl::onMessageRegister()
{
	push("commentSync", [this](const Value &content) { isAsked_ = content["isAsked"].toBool(); });
	listen("MESSAGE_LEVEL_EXP_UPDATE", [this](const Value &) { check(); });
}

void CommentCtrl::check()
{
	if (!isAsked_ && ctrl<PlayerBaseCtr>().getLevel() >= fromLevel && !gSDKMgr->getDownloadURL().empty())
		setPopCondition(true);
}

} // namespace game
