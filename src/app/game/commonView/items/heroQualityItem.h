#pragma once

#include "app/common/helpers/rows.h"
#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

namespace game {

// A row of stars that tells how rare a hero, partner, guard or skin is. It stands on a node that holds one star,
// "hero_star" or "iconStar", and makes more of them.
//
//	child("nodeStar")->as<heroQualityItem>()->init({.rarity = 4, .forceDoLayout = true});
class heroQualityItem : public View {
public:
	struct Options {
		int rarity = 0;                   // 0: no star is seen
		int heroID = 0;                   // instead of the rarity: the hero's
		bool forceDoLayout = false;       // the row is a container and arranges them
		bool ignoreAlign = false;         // they stand where they are
		std::string direction = "center"; // "left", "right": from where the first one stands
		Gaps spaceX = {};
		int count() const;
	};
	explicit heroQualityItem(Node &row);
	void init(const Options &options);
	double getNodeY(const Node &star); // on an arc across the row, which the first one that is asked for fixes

private:
	Ref<Node> star_;
	std::optional<double> arc_;
};

// The same behind a touch area that says what the stars mean.
class heroClickQualityItem : public View {
public:
	struct Data {
		heroQualityItem::Options startInfo;
		double interval = 5, starWidth = 30, starHeight = 30; // of the touch area
		Value title = {}, desc = {};                          // without both, a touch says nothing
	};
	explicit heroClickQualityItem(Node &layout);
	void init(const Data &data);
	const NodeList &getStars() const { return nodeStar->getChildren(); }
	void showStarAni() const;                  // they light up one after another
	void delayShowStarAni(double delay = 0.2); // the same a little later; until then none is seen

private:
	Ref<Button> btnStarDetail = child<Button>("btnStarDetail");
	Ref<Node> nodeStar = child("nodeStar");
	Data data_;
};

// A row of so many stars as it is told. With none the whole row is hidden.
class heroStarItem : public View {
public:
	struct Options {
		std::optional<int> starNum = {}; // without it: as many as before
		bool forceDoLayout = false;
		std::string direction = "center";
		Gaps spaceX = {};
	};
	explicit heroStarItem(Node &row);
	void init(const Options &options);

private:
	Ref<Node> star_;
	int starNum_ = 0;
};

// The same from a star that stands anywhere: more of them join it in its parent. create() makes a row of its own.
class commonHeroStar : public View {
public:
	struct Options {
		std::optional<int> starNum = {};
		Ref<Node> iconStar = {}; // the first of them; without it the layout's own
		std::string direction = "center";
		Gaps spaceX = {};
	};
	using View::View;
	static ViewRef<commonHeroStar> create();
	void initView(const Options &options);
	void removeAll(); // but the first

private:
	Ref<Node> star_;
	int starNum_ = 1;
};

} // namespace game
