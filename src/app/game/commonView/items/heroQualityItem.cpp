#include "app/game/commonView/items/heroQualityItem.h"

#include "app/common/read/heroRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/layout/Container.h"

namespace game {

int heroQualityItem::Options::count() const
{
	return rarity || !heroID ? std::max(rarity, 0) : heroRead::getTemplateCfg(heroID)["rarity"].toInt();
}

heroQualityItem::heroQualityItem(Node &row) : View(row), star_(row.find("hero_star"))
{
	if (!star_)
		star_ = child("iconStar");
}

void heroQualityItem::init(const Options &options)
{
	auto count = static_cast<size_t>(options.count());
	while (node.getChildren().size() < count)
		node.addChild(star_->clone());
	NodeList stars;
	for (size_t i = 0; i < node.getChildren().size(); i++) {
		auto &star = node.getChildren()[i];
		star->setVisible(i < count);
		if (i < count)
			stars.push_back(star);
	}
	if (options.forceDoLayout)
		forceDoLayout(node);
	else if (!options.ignoreAlign && !stars.empty())
		ZadaDAllTypesAlignNodeArray(stars, options.direction, options.spaceX);
}

double heroQualityItem::getNodeY(const Node &star)
{
	constexpr double flatness = 160;
	double x = star.getPositionX() - node.getContentSize().width / 2;
	if (!arc_)
		arc_ = (star.getPositionY() ? x * x / (-2 * star.getPositionY()) : 0) + flatness;
	return (*arc_ ? x * x / (2 * *arc_) : 0) + star.getContentSize().height / 2;
}

heroClickQualityItem::heroClickQualityItem(Node &layout) : View(layout)
{
	btnStarDetail->setActionTarget(nodeStar);
	btnStarDetail->setTouchEvent([this](Button &button, TouchPhase phase) {
		if (phase != TouchPhase::began || !data_.title || !data_.desc)
			return;
		if (auto tips = gUIMgr->showBox<ResourceTips>())
			tips->show({.title = data_.title, .desc = data_.desc}, button);
	});
}

void heroClickQualityItem::init(const Data &data)
{
	data_ = data;
	nodeStar->as<heroQualityItem>()->init(data.startInfo);
	int count = data.startInfo.count();
	btnStarDetail->setContentSize(count * data.starWidth + std::max(count - 1, 0) * data.interval, data.starHeight);
}

} // namespace game
