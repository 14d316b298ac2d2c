#include "app/game/commonView/items/heroQualityItem.h"

#include "app/common/read/heroRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"

namespace game {

namespace {

Ref<Node> templateOf(Node &row)
{
	Ref<Node> star = row.find("hero_star");
	return star ? star : View::childOf<Node>(row, "iconStar");
}

// The first so many children are seen; those that are missing are made.
NodeList showStarRow(Node &row, const Node &star, size_t count)
{
	while (row.getChildren().size() < count)
		row.addChild(star.clone());
	NodeList stars = row.getChildren();
	for (size_t i = 0; i < stars.size(); i++)
		stars[i]->setVisible(i < count);
	stars.resize(count);
	return stars;
}

} // namespace

int heroQualityItem::Options::count() const
{
	constexpr int most = 10; // whatever a server tells
	return rarity || !heroID ? std::clamp(rarity, 0, most) : heroRead::getTemplateCfg(heroID)["rarity"].toInt();
}

heroQualityItem::heroQualityItem(Node &row) : View(row), star_(templateOf(row)) {}

void heroQualityItem::init(const Options &options)
{
	NodeList stars = showStarRow(node, *star_, static_cast<size_t>(options.count()));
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

void heroClickQualityItem::showStarAni() const
{
	UIUtil::showCommonStarsAni(nodeStar);
}

void heroClickQualityItem::delayShowStarAni(double delay)
{
	for (const Ref<Node> &star : getStars())
		star->setOpacity(0);
	node.after(delay, [this] { showStarAni(); });
}

heroStarItem::heroStarItem(Node &row) : View(row), star_(templateOf(row)) {}

void heroStarItem::init(const Options &options)
{
	starNum_ = std::max(0, options.starNum.value_or(starNum_));
	node.setVisible(starNum_ > 0);
	NodeList stars = showStarRow(node, *star_, static_cast<size_t>(starNum_));
	if (options.forceDoLayout)
		forceDoLayout(node);
	else if (!stars.empty())
		ZadaDAllTypesAlignNodeArray(stars, options.direction, options.spaceX);
}

ViewRef<commonHeroStar> commonHeroStar::create()
{
	return loadLayout("commonHeroStar")->as<commonHeroStar>();
}

void commonHeroStar::initView(const Options &options)
{
	starNum_ = std::max(0, options.starNum.value_or(starNum_));
	star_ = options.iconStar ? options.iconStar : child("iconStar");
	NodeList stars = showStarRow(*star_->getParent(), *star_, static_cast<size_t>(starNum_));
	if (!stars.empty())
		ZadaDAllTypesAlignNodeArray(stars, options.direction, options.spaceX);
}

void commonHeroStar::removeAll()
{
	NodeList stars = star_ ? star_->getParent()->getChildren() : NodeList();
	for (size_t i = 1; i < stars.size(); i++)
		stars[i]->removeFromParent();
}

} // namespace game
