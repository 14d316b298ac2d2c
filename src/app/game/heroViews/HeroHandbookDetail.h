#pragma once

#include "app/common/Hero.h"
#include "app/common/ItemInfo.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// A hero's page: who it is, how strong, and what it can do. For one of the player's own it is also where the hero grows.
class HeroHandbookDetail : public touchPanel {
public:
	struct Args {
		HeroPtr hero;                        // the player's, another player's, or one nobody has yet
		static Args from(const Value &data); // {heroID}, or {hero} with a hero's fields
	};
	explicit HeroHandbookDetail(Node &layout);
	void onInit(const Args &args);
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "grow": the button, while it helps

private:
	void onMessageListener() override;
	void onRestore() override { follow(); }
	void follow();
	void update();
	void showGrown();
	void showSkills(int64_t attack);
	void showGrowth();
	void showPrice(const char *row, const std::optional<std::vector<ItemInfo>> &need);
	std::optional<std::vector<ItemInfo>> needOf(int levels) const;
	int highestLevel() const; // that his quality allows
	void fitBox();
	bool wantsMore() const;
	void raise(int levels);
	void grow(int kind);
	bool isTappingOn(double pause);
	static bool canPay(const std::vector<ItemInfo> &price);

	HeroPtr hero_;
	bool isOwn_ = false;
	ViewRef<gameUnitBaseView> figure_;
	int many_ = 0;         // levels that the second button raises him by
	int raised_ = 0;       // levels asked for last; 0: it was something else
	bool tapsOn_ = false;  // as isTappingOn() last found
	double raisedAt_ = -2; // when he was last seen to grow, or asked to
};

} // namespace game
