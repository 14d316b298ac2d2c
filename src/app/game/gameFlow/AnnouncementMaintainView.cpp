#include "app/game/gameFlow/AnnouncementMaintainView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/media/DeviceFacts.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

const Screen<AnnouncementMaintainView> announcementMaintainViewScreen{"AnnouncementMaintainView"};

std::string withLines(std::string html)
{
	for (std::string_view mark : {"<br/>", "<br />", "<br>", "</p>"})
		for (size_t at = 0; (at = html.find(mark, at)) != html.npos;)
			html.replace(at, mark.size(), "\n");
	return html;
}

AnnouncementMaintainView::AnnouncementMaintainView(Node &layout) : touchPanel(layout)
{
	setCantNavigateBack();
	setAutoClose(false);
	child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
	child<Button>("btnSupport")->setClickCallback(native::showFAQ);
	child<Button>("btnCommunity")->setClickCallback([] { gGameSDK->showCommunity(); });
	child<Button>("btnFacebook")->setClickCallback([] { native::openPage(gSvrConfig->socialPage); });
}

void AnnouncementMaintainView::onInit(const Args &args)
{
	child("nodeState")->setVisible(true);
	child("nodeStateSimple")->setVisible(false);
	child("btnSupport")->setVisible(native::hasFAQ());
	child("btnCommunity")->setVisible(!device().isDesktop() || !gSvrConfig->communityPage.empty());
	child("btnFacebook")->setVisible(!gSvrConfig->socialPage.empty());
	updateAnnounceByHtml(args.title, args.html);
}

void AnnouncementMaintainView::updateAnnounceByHtml(const std::string &title, const std::string &strHtml)
{
	child<Label>("txtTitle")->setString(title);
	auto text = child<Label>("txtNews");
	auto view = child<ScrollView>("maskScroll_v");
	text->setHtml(true);
	text->setString(withLines(strHtml));
	double height = std::max(view->getContentSize().height, text->getContentSize().height);
	view->setInnerContainerSize({view->getContentSize().width, height});
	text->setPositionY(height);
}

// Closed by the player while nobody waits for it: the way to the login begins anew.
void AnnouncementMaintainView::onDestroy(bool cleanup, bool byExit)
{
	touchPanel::onDestroy(cleanup, byExit);
	if (!byExit && gGameFlowContext && !gGameFlowContext->bEnterGame && !gGameFlowContext->isOnWayToLogin())
		gGameFlowContext->doReConnect();
}

} // namespace game
