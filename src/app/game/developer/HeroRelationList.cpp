/*
 * Groups the heroes of the server table by familyID and builds one row of portraits for each
 * family, all under a single ParallaxNode. A drag on "touchNode" moves that node sideways, and the
 * ratio given to each row decides how far the row follows.
 */
#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/basePanel.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/node/ParallaxNode.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"

#include <map>

// Which heroes are of one family, and so help each other in battles: a band a family, the far ones above. A finger moves them,
// each by a share of its own. testParallax shows it.
namespace game::developer {

namespace {

class HeroRelationList : public basePanel {
public:
	explicit HeroRelationList(Node &layout) : basePanel(layout), bands_(make<ParallaxNode>())
	{
		setSwallowTouches(false); // it stands in another screen
		// The map is sorted by its key, so the family with the lowest number comes first: it gets
		// the full share and the lowest place.
		std::map<int, std::vector<int>> families;
		// Heroes with family 0 are left out.
		for (auto [id, hero] : gConfig->getServerTable("hero_template").entries())
			if (int family = hero["familyID"].toInt())
				families[family].push_back(id.toInt());
		auto place = child("nodeBands");
		place->addChild(bands_);
		double share = 1, y = 0;
		for (auto &[family, heroes] : families) {
			constexpr double farther = 0.25, apart = 250;
			// The first three rows get shares of 1, 0.75 and 0.5 at heights 0, 250 and 500, so a
			// drag of 100 moves them by 100, 75 and 50.
			bands_->addChild(bandOf(heroes), 0, {share, 0}, {0, y});
			share -= farther;
			y += apart;
		}
		director().touches().listen(*child("touchNode"), {.began = [](const Touch &) { return true; },
														  .moved =
															  [this](const Touch &touch) {
																  constexpr double farthest = 300;
																  double x =
																	  bands_->getPositionX() + touch.current.x - touch.previous.x;
																  // The position is clamped after each step: at 290, a
																  // step of 20 ends at 300. The height stays 0
																  // whatever the finger does.
																  bands_->setPosition(std::clamp(x, -farthest, farthest), 0);
															  },
														  .swallow = true});
	}

private:
	Ref<Node> bandOf(const std::vector<int> &heroes)
	{
		constexpr double apart = 190;
		auto band = make<Node>();
		// Centres the row on its own origin: three heroes stand at -190, 0 and 190, and a single
		// one at 0.
		double x = -apart * double(heroes.size() - 1) / 2;
		for (int heroID : heroes) {
			// Each hero is a copy of the layout's "cellHero", made visible whether or not the
			// template is.
			Ref<Node> hero = child("cellHero")->clone();
			hero->setVisible(true);
			hero->setPosition(x, 0);
			childOf<Sprite>(*hero, "head")->setSpriteFrame(heroRead::getHeroHeadL(heroID), false);
			setLocalString(childOf<Label>(*hero, "labName"), i18nt(heroRead::getHeroName(heroID)));
			band->addChild(hero);
			x += apart;
		}
		return band;
	}

	Ref<ParallaxNode> bands_;
};

const Screen<HeroRelationList> heroRelationListScreen{"HeroRelationList"};

} // namespace

} // namespace game::developer
