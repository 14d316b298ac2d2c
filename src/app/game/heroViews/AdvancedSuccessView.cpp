/*
 * Takes a hero's ID and two qualities, and works out for itself what lies between them: the caller
 * hands over no amounts. HeroHandbookDetail opens it by its registered name with a table, which
 * Args reads. onInit then fills the figure, the two cards and the rows of gains from these
 * arguments, and lets the new card pop in. Closing it sends a message, so that others can go on.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/heroDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

namespace {

// A hero has reached another quality: the old frame, the new one, and what it has brought him.
class AdvancedSuccessView : public touchPanel {
public:
	struct Args {
		int heroID = 0, oldQuality = 1, newQuality = 1;
		// A quality that the table leaves out counts as 1.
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
		// Filling the view again must not stack a second figure on the first.
		child("nodeFigure")->removeAllChildren();
		child("nodeFigure")->addChild(figure->getNode());
		setLocalString(child<Label>("labName"), i18nt("hero_advanced", {{"name", i18nt(heroRead::getHeroName(args.heroID))}}));
		showQuality("old", args.heroID, args.oldQuality);
		showQuality("new", args.heroID, args.newQuality);
		showGains(args);
		Ref<Node> reached = child("new");
		// A pop-in that still runs would go on changing the scale. The card stays hidden for 0.3 s
		// and has grown to full size at 0.65 s, slightly overshooting on the way.
		reached->stopAllActions();
		reached->setScale(0);
		reached->run(sequence({delay(0.3), eased(scaleTo(0.35, 1), "outBack")}));
	}

	void onExitPanel() override { send("MESSAGE_HERO_ADVANCEDSUCCESS_CLOSE"); }

private:
	void showQuality(const std::string &side, int heroID, int quality)
	{
		// Both cards name their parts alike, so these are looked up within the card.
		Node &card = *child(side);
		childOf<Sprite>(card, "frameQuality")->setSpriteFrame("frame_quality_" + std::to_string(quality), false);
		childOf<Sprite>(card, "imgHead")->setSpriteFrame(heroRead::getHeroHeadL(heroID), false);
		setLocalString(childOf<Label>(card, "labLevel"), i18nt("hero_quality", {{"num", quality}}));
	}
	void showGains(const Args &args)
	{
		HeroPtr own = ctrl<heroCtrl>().getHeroInfoByID(args.heroID);
		// A copy, of the player's own hero if he has him. Only the quality differs between the two
		// columns, whatever quality the hero has by now.
		Hero hero = own ? *own : Hero::of(args.heroID);
		auto before = strengthAt(hero, args.oldQuality), now = strengthAt(hero, args.newQuality);
		// The order is that of gQualityUpHeroMsgType: gain 2 takes names.at(2), the row "gain2"
		// and the icon under 2. Another type needs all three.
		const Value names = Value::list({140033, 140023, 140024, 140022, 151011, "hero_highest_skill"});
		for (auto [gain, amount] : now) {
			Node &row = *child("gain" + std::to_string(gain));
			setLocalString(childOf<Label>(row, "labAttributeName"), i18nt(names.at(gain)));
			childOf<Sprite>(row, "iconGain")->setSpriteFrame(gQualityUpHeroMsgTypeIcon[gain], false);
			childOf<Label>(row, "labAttributeBefore")->setString(groupThousands(before[gain]));
			childOf<Label>(row, "labAttributeAfter")->setString(groupThousands(amount));
		}
	}
	static std::map<int, int64_t> strengthAt(Hero hero, int quality) // by gQualityUpHeroMsgType
	{
		using Type = gQualityUpHeroMsgType;
		// The hero came by value, so this leaves the caller's alone. It must precede the
		// calculations below, which read it.
		hero.quality = quality;
		battle::BattleUnitUtils units(Value::table({{"hero_template", gConfig->getServerTable("hero_template")}}));
		Value strength = units.createCombatUnit(toRecord(hero))["hero"];
		return {{Type::power, heroCtrl::getHeroPower(hero)},
				{Type::attack, strength["attack"].toWhole()},
				{Type::defense, strength["defense"].toWhole()},
				{Type::health, strength["healthMax"].toWhole()},
				{Type::maxLv, heroRead::getHeroMaxLevel(hero.getRarity(), quality)},
				{Type::skillLimit, heroRead::getMaxSkillLv(hero.heroID, quality)}};
	}
};

const Screen<AdvancedSuccessView> advancedSuccessViewScreen{"AdvancedSuccessView"};

} // namespace

} // namespace game
