/*
 * Records openings and closings in gUIMgr, newest at the front and ten at most, and sends each on
 * as a message. Two readers turn this history and the panel stack into a line of text.
 */
#include "app/common/ui/viewHistory.h"

#include "app/common/gameMessageManager.h"
#include "app/common/ui/UIMgr.h"

namespace game {

void ZadaDShowCurrentViewName(const std::string &viewName, bool isOpen, const std::string &className)
{
	constexpr size_t longest = 10;
	// These three leave neither an entry nor a message.
	if (viewName == "CommonPromptTip" || viewName == "ResourceTips" || viewName == "ItemNewQuickLookTipView")
		return;
	auto &history = gUIMgr->history;
	history.push_front("[" + viewName + "]" + (isOpen ? "open" : "close"));
	if (history.size() > longest)
		history.pop_back();
	send("MESSAGE_UI_COMMON_SHOW_CURRENT_VIEW", {{"ViewName", viewName}, {"IsOpen", isOpen}, {"Name", className}});
}

void ZadaDRemoveViewName(const std::string &viewName)
{
	send("MESSAGE_UI_COMMON_REMOVE_VIEW", {{"ViewName", viewName}});
}

std::string ZadaDGetViewStackString()
{
	std::string text;
	for (auto &entry : gUIMgr->history)
		text += (text.empty() ? "" : " <- ") + entry;
	return text;
}

std::string ZadaDGetPanelStackStr()
{
	std::string text;
	// Joined by "/", with "NA" for a view without a class name, as in "MainCityView/NA".
	for (auto &view : gUIMgr->getStack())
		text += (text.empty() ? "" : "/") + (view->className().empty() ? "NA" : view->className());
	return text.empty() ? "empty" : text;
}

} // namespace game
