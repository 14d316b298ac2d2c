#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/offersRead.h"
#include "app/common/ui/boxShape.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/AnnouncementMaintainView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/GameAnnouncementCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

using Page = GameAnnouncementCtrl::Page;
using JumpType = GameAnnouncementCtrl::JumpType;

// One of the game's own or one from the web; until that has come, and where a page has none, a usual one.
void showPicture(const Ref<Sprite> &sprite, const std::string &picture)
{
	constexpr const char *usual = "scene_event_scroll_5";
	bool isWeb = isWebAddress(picture), isOwn = !picture.empty() && picture.find_first_of(":/\\") == picture.npos;
	sprite->setSpriteFrame(isOwn ? picture : usual, false);
	sprite->as<WebPicture>()->show(isWeb ? picture : "");
}

// A page's cover in the wheel.
class gameAnnouncementItem : public View, public WheelCell {
public:
	using Record = Page;
	using View::View;
	void init(const Page &page, int)
	{
		setLocalString(child<Label>("txtName"), i18nt(page.title));
		child("imgBg")->setContentSize(isWebAddress(page.cover) ? 218 : 428, 128); // of the game's own wide scenes a part is seen
		showPicture(child<Sprite>("imgBg"), page.cover);
	}
	void setChooseVisible(bool chosen) { child("bgChoose")->setVisible(chosen); }
};

} // namespace

// News of the game: a wheel of covers, and below it the chosen page with its button.
class gameAnnouncementView : public touchPanel {
public:
	explicit gameAnnouncementView(Node &layout) : touchPanel(layout)
	{
		node.as<BoxShape>()->keepHeight(); // whatever page is chosen
		ZadaDChangeTextToHtml(child<Label>("textDesc"));
		child<Button>("btnConfirm")->setClickCallback([this] { follow(); });
		wheel_->add(std::make_unique<ListWheel>(*wheel_, ListWheel::Options{}));
	}
	void onInit()
	{
		constexpr double turn = 0.2;
		pages_ = ctrl<GameAnnouncementCtrl>().getGameAnnouncement();
		ctrl<GameAnnouncementCtrl>().setSeen();
		child("btnConfirm")->setVisible(!pages_.empty());
		if (pages_.empty())
			return;
		double padding = (wheel_->node.getContentSize().width - child("itemNotice")->getContentSize().width) / 2;
		wheel_->init(cellsOf<gameAnnouncementItem>(child("itemNotice"), pages_),
					 {.nodeDirection = gScrollViewNodeDirection::left,
					  .paddingLeft = padding,
					  .paddingRight = padding,
					  .aniTime = turn,
					  .selWheelNodeHandler = [this](int index) { choose(index); }});
		wheel_->scrollToWheelIndex(1, false, false, 0);
	}

private:
	void choose(int index)
	{
		curPage_ = index;
		const Page &page = pages_[size_t(index) - 1];
		for (auto &[place, cell] : wheel_->linked())
			cell->as<gameAnnouncementItem>()->setChooseVisible(int(place) + 1 == index);
		child<Label>("txtNoticeNum")->setString(std::to_string(index) + "/" + std::to_string(pages_.size()));
		setLocalString(child<Label>("textSubTitle"), i18nt(page.title));
		child<Label>("textDesc")->setString(withLines(i18n_html(page.content)));
		auto scroll = child<ScrollView>("scrollViewDesc");
		UIUtil::fitColumn(*scroll, *child<Container>("columnDesc"));
		scroll->setTouchEnabled(child("columnDesc")->getContentSize().height > scroll->getContentSize().height);
		scroll->jumpToTop();
		showPicture(child<Sprite>("bgAnnouncement"), page.bgCover);
	}

	// To where the page's button leads. What is over, locked or no web page is refused, and the news stay open.
	void follow()
	{
		const Page &page = pages_[size_t(curPage_) - 1];
		if (!page.btnType || !page.btnValue)
			return;
		bool isOver = page.gameServerEndTime && ctrl<TimeCtrl>().getServerTime() >= page.gameServerEndTime;
		if (isOver || !mayOpen(page)) {
			ZadaDShowMsgTip(i18nt(700032));
			return;
		}
		closePanel();
		switch (page.btnType) {
		case JumpType::Community: gGameSDK->showCommunity(); break;
		case JumpType::ActivityCenter: follow(activityCenterRead::getCfgByID(page.btnValue.toInt())); break;
		case JumpType::Url: openPage(page.btnValue.toText()); break;
		case JumpType::GameView: ctrl<SystemJumpCtrl>().JumpTo(gameViewJump(page.btnValue.toInt())); break;
		default: break;
		}
	}
	static void follow(const Value &activity)
	{
		if (int jumpID = activity["jumpID"].toInt())
			ctrl<SystemJumpCtrl>().JumpTo(jumpID);
		else
			ctrl<SystemJumpCtrl>().enterSystem(activity["SysID"].toInt());
	}
	static bool mayOpen(const Page &page)
	{
		if (page.btnType == JumpType::ActivityCenter)
			return ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::ACTIVITY_CENTER) &&
				   activityCenterRead::getCfgByID(page.btnValue.toInt());
		return page.btnType != JumpType::Url || isWebAddress(page.btnValue.toText());
	}

	std::vector<Page> pages_;
	int curPage_ = 1;
	commonScrollView *wheel_ = &*child("scrollViewList")->as<commonScrollView>();
};

const Screen<gameAnnouncementView> gameAnnouncementViewScreen{"gameAnnouncementView"};

} // namespace game
