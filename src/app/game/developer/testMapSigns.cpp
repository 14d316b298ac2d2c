/*
 * Draws a campaign map scaled to a fixed height and puts its decorations, resource stages, rewards
 * and clouds on it; three cells lead into systems. The constructor fills the cells and ends with
 * show(), which rebuilds the map from nothing each time. Two buttons change the world or the
 * fought state and call show() again, so world_ and isFought_ are what lasts between drawings.
 * Positions come from MapMgr in the map's own units, and one scaled parent node brings them to
 * their final size.
 */
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/stages/MapMgr.h"
#include "app/game/commonView/stages/mapSigns.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Layouts.h"

// What the campaign's maps can hold besides what players see there: clouds, decorations, stages for what they yield, bubbles with
// rewards; below it ways into systems as cells: ./dev run --open testMapSigns
namespace game::developer {

class testMapSigns : public testPanel {
public:
	explicit testMapSigns(Node &layout) : testPanel(layout)
	{
		on("btnWorld",
		   [this] { show(world_ == ChapterDef::WorldType::s1 ? ChapterDef::WorldType::s2 : ChapterDef::WorldType::s1); });
		on("btnBattle", [this] {
			isFought_ = !isFought_;
			show(world_);
		});
		// Raised before each use, so the cells are cell1 to cell3, and the second one alone gets
		// true in updateTips.
		int index = 0;
		for (int systemID : {SystemDef::SystemID::COMPETITION, SystemDef::SystemID::VISIT_NEW, SystemDef::SystemID::HUNT}) {
			auto cell = child("cell" + std::to_string(++index))->as<outerCityEnterItem>();
			cell->init({.sysID = systemID,
						.handler = [systemID](outerCityEnterItem &) { ZadaDShowMsgTip(std::to_string(systemID)); },
						.title = mainUIRead::getCfg(systemID)["name"]});
			cell->updateUnlock(ctrl<SystemUnlockCtrl>().isUnlock(systemID));
			cell->updateTips(index, index == 2);
		}
		show(ChapterDef::WorldType::s1);
	}

private:
	void show(int world)
	{
		constexpr double height = 880;
		world_ = world;
		MapMgr places(world);
		Ref<Node> map = child("map"), land = make<Node>();
		Size size = places.getMapSize();
		map->removeAllChildren();
		map->addChild(land);
		// A map 1000 by 1760 gets the scale 880 / 1760 = 0.5; in a node 600 wide it then starts at
		// (600 - 500) / 2 = 50. A map wider than the node gets a negative x and sticks out evenly
		// on both sides.
		land->setScale(height / size.height);
		land->setPosition((map->getContentSize().width - size.width * land->getScale()) / 2, 0);
		auto picture = [&](const std::string &name, Point at) {
			auto sprite = make<ScenerySprite>();
			sprite->setPicture(name);
			sprite->setPosition(at);
			land->addChild(sprite);
			return sprite;
		};
		picture(places.getThumbnail(), {size.width / 2, size.height / 2});
		for (const MapMgr::Shade &one : places.getChapterDecorateProperty())
			picture(one.picture, one.position)->setContentSize(one.size);
		auto sign = [&](const char *layout, Point at, double scale) {
			Ref<Node> shown = loadLayout(layout);
			shown->setAnchorPoint({0.5, 0.5});
			shown->setPosition(at);
			shown->setScale(scale);
			land->addChild(shown);
			return shown;
		};
		for (int chapterID : mainChapterRead::getChaptersByWorld(world)) {
			// A chapter without a place for a resource stage gives an empty result and is passed
			// over; its cloud is looked up separately.
			if (auto at = places.getResSectionPropery(chapterID)) {
				// The first section stands for the chapter, so the list must not be empty.
				int sectionID = mainChapterRead::getSectionPrg(chapterID).front();
				auto stage = sign("ResSectionItem", *at, 1.6)->as<ResSectionItem>();
				stage->setSectionID(sectionID);
				stage->setBattleEnabled(isFought_);
				stage->setClickCallback([sectionID] { ZadaDShowMsgTip(std::to_string(sectionID)); });
				auto reward = sign("SectionRewardItem", *at + Point{150, 90}, 1.6)->as<SectionRewardItem>();
				reward->init({ItemInfo::from(mainSectionRead::getCfg(sectionID)["sweepCost"].at(1))}); // any item
				reward->setBubbleShowType(isFought_ ? SectionRewardItem::GOLDEN_REWARD : SectionRewardItem::NORMAL_REWARD);
				isFought_ ? reward->playAnimation() : reward->stopAnimation();
			}
			if (auto at = places.getChapterCloudProperty(chapterID))
				sign("cloudChapter", *at, 1);
		}
	}

	int world_ = 0;
	bool isFought_ = true;
};
const Screen<testMapSigns> signs{"testMapSigns"};

} // namespace game::developer
