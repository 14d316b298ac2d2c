#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/characterPlotRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"

namespace game {

// The title of a story that a hero or partner tells, or its end with what it has brought. A tap goes on.
class StoryBeginView : public touchPanel {
public:
	struct Args {
		Value plot; // a row of characterPlotRead
		bool isEnter = true;
		int sex = 0;   // of a partner; 0: as the player knows them
		Value rewards; // in place of the plot's own
		static Args from(const Value &data)
		{
			return {characterPlotRead::getPlot(data["plotID"].toWhole()), data["isEnter"].toBool(), data["sex"].toInt(),
					data["rewards"]};
		}
	};
	explicit StoryBeginView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnNext")->setClickCallback([this] { closePanel(); });
	}
	void onInit(const Args &args)
	{
		const Value &plot = args.plot;
		int64_t roleID = plot["roleID"].toWhole();
		bool isHero = plot["type"] == int(PlotRoleTypeEnum::HERO);
		int avatar = isHero ? heroRead::getHeroAvatar(int(roleID))
							: ctrl<BeautyCtrl>().getBeautyAvatarCfg(roleID, args.sex)["avatarID"].toInt();
		setLocalString(child<Label>("txtTitle"),
					   args.isEnter ? i18nt("story_number", {{"num", plot["order"]}}) : i18nt("story_ended"));
		setLocalString(child<Label>("labName"), i18nt(plot["name"]));
		setLocalString(child<Label>("labNext"), i18nt(args.isEnter ? "story_go" : "story_on"));
		child<Sprite>("imgScene")->setSpriteFrame(plot["picture"].toText(), false);
		child("nodeFigure")->removeAllChildren();
		if (avatar)
			child("nodeFigure")->addChild(gameUnitViewsUtils::createAvatarPalaceView(avatar)->getNode());
		child("rowRewards")->setVisible(!args.isEnter);
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(args.rewards ? args.rewards : plot["reward"]),
											  .parent = child("rowRewards"),
											  .scale = 0.7});
	}
};

const Screen<StoryBeginView> storyBeginViewScreen{"StoryBeginView"};

} // namespace game
