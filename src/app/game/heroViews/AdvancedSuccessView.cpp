#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace game {

namespace {

// A hero has reached another quality: the old frame, the new one, and how far he can grow now.
class AdvancedSuccessView : public touchPanel {
public:
	struct Args {
		int heroID = 0, oldQuality = 1, newQuality = 1;
		static Args from(const Value &data)
		{
			return {data["heroID"].toInt(), data["oldQuality"].toInt(1), data["newQuality"].toInt(1)};
		}
	};
	explicit AdvancedSuccessView(Node &layout) : touchPanel(layout)
	{
		setPlayOpenSound("sound_common_reward");
		setLocalString(child<Label>("txtTitle"), i18nt("hero_advanced_title"));
	}
	void onInit(const Args &args)
	{
		constexpr double figureScale = 0.42;
		auto figure = gameUnitViewsUtils::createAvatarPalaceView(heroRead::getHeroAvatar(args.heroID));
		figure->setExtraScale(figureScale);
		child("nodeFigure")->removeAllChildren();
		child("nodeFigure")->addChild(figure->getNode());
		setLocalString(child<Label>("labName"), i18nt("hero_advanced", {{"name", i18nt(heroRead::getHeroName(args.heroID))}}));
		showQuality("old", args.heroID, args.oldQuality);
		showQuality("new", args.heroID, args.newQuality);
		Ref<Node> reached = child("new");
		reached->stopAllActions();
		reached->setScale(0);
		reached->run(sequence({delay(0.3), eased(scaleTo(0.35, 1), "outBack")}));
	}

private:
	void showQuality(const std::string &side, int heroID, int quality)
	{
		int rarity = heroRead::getHeroRarity(heroID);
		Node &card = *child(side);
		childOf<Sprite>(card, "frameQuality")->setSpriteFrame("frame_quality_" + std::to_string(quality), false);
		childOf<Sprite>(card, "imgHead")->setSpriteFrame(heroRead::getHeroHeadL(heroID), false);
		setLocalString(childOf<Label>(card, "labLevel"),
					   i18nt("hero_advanced_level", {{"level", std::max(1, heroRead::getHeroMaxLevel(rarity, quality))}}));
	}
};

const Screen<AdvancedSuccessView> advancedSuccessViewScreen{"AdvancedSuccessView"};

} // namespace

} // namespace game
