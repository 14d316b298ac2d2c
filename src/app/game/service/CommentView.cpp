/*
 * Builds the whole box in its constructor and sends one answer to CommentCtrl. The rate button
 * reports true, opens the page that ratingPage picks for the platform and system version, and
 * closes; any other end is reported as false from onDestroy. The two ways share isComment_, which
 * keeps the second from answering after the first.
 */
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/util/display.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommentCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/service/ratingPage.h"
#include "app/game/service/scrolledText.h"
#include "engine/media/DeviceFacts.h"
#include "engine/widget/ScrollView.h"
#include "server/PlayerEnum.h"

namespace game {

// Asks the player to rate the game in its store. However it is closed, its controller hears once whether he did.
class CommentView : public touchPanel {
public:
	explicit CommentView(Node &layout) : touchPanel(layout)
	{
		setAutoClose(false);
		ctrl<CommentCtrl>().setPopCondition(false);
		setLocalString(child<Label>("txtTitle"), i18nt(881302));
		setLocalString(child<Label>("labTalk"), i18nt(881301));
		auto service = child<Label>("labService");
		// The label has to be switched to markup before it gets its string, which carries tags for
		// the underline.
		ZadaDChangeTextToHtml(service);
		service->setString("<font><u>" + i18n(881305) + "</u></font>");
		child<Button>("btnRate")->setLocalTitleText(i18nt(881304));
		child<Button>("btnRate")->setClickCallback([this] { rate(); });
		child<Button>("btnService")->setClickCallback([] { gGameSDK->showMyIssues("Setting"); });
		for (const char *part : {"btnService", "labService"})
			child(part)->setVisible(native::hasFAQ()); // a desktop has no such page
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		fillBody();
		showFigure();
	}

private:
	void fillBody()
	{
		auto body = child<Label>("labBody");
		// The text goes in first, because fitText measures the label's height to size the scroll
		// area.
		setLocalString(body, i18nt(881303));
		fitText(*child<ScrollView>("scrollBody"), *body);
	}
	void showFigure()
	{
		bool isMale = ctrl<PlayerBaseCtr>().getSexualOrientation() == int(SexEnum::MALE);
		Ref<Node> place = child("imgAvatar");
		// The picture in the layout is never seen; it only lends the figure its scale, its place
		// and its parent.
		place->setVisible(false);
		auto figure = gameUnitViewsUtils::createAvatarPalaceView(isMale ? 101300025 : 101300027);
		figure->setExtraScale(place->getScaleX());
		// The male figure stands 60 lower than the other: from a box at y 100 they come to 80 and
		// 140.
		figure->getNode()->setPosition(place->getPositionX(), place->box().y + 40 - (isMale ? 60 : 0));
		if (isMale)
			figure->getNode()->setScale(1.1);
		place->getParent()->addChild(figure->getNode());
		figure->enableMask(child("maskAvatar")); // to the waist
	}
	void rate()
	{
		// Set before closePanel(), whose onDestroy would otherwise report false after the true
		// sent here.
		isComment_ = true;
		ctrl<CommentCtrl>().reqComment(true);
		openPage(ratingPage(engine::device().platform == "ios", gSDKMgr->getDeviceOSVersion()));
		closePanel();
	}
	void onDestroy(bool cleanup, bool byExit) override
	{
		// exchange gives the old value and leaves true behind, so false goes out only if nothing
		// was reported, and not again if this runs twice.
		if (!std::exchange(isComment_, true))
			ctrl<CommentCtrl>().reqComment(false);
		touchPanel::onDestroy(cleanup, byExit);
	}

	// True once an answer has gone out, whichever it was.
	bool isComment_ = false;
};

const Screen<CommentView> commentViewScreen{"CommentView"};

} // namespace game
