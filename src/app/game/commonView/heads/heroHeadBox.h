#pragma once

#include "app/common/Hero.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

#include <functional>

namespace game {

// A tap on the button opens the page of the player's own hero, as strong as the hero is now.
void opensOwnHero(Button &button, int heroID);

// A hero's head: in the element's colours, with stars and level. An empty node of a layout becomes one, as large as the
// node is; a tap does what setHandle() says, else it opens the hero's page.
//
//	child("nodeHero1")->as<heroHeadBox>()->setHeroHead(fromRecord<Hero>(lineup.at(1)));
class heroHeadBox : public View {
public:
	using Record = HeroPtr; // so it serves as a list's cell
	explicit heroHeadBox(Node &on) : heroHeadBox(on, "heroHeadBox") {}

	void init(const HeroPtr &hero, int index = 0); // null: the place is empty
	void setHeroHead(const Hero &hero) { init(std::make_shared<const Hero>(hero)); }
	void initData(int heroID); // the player's own, or as its template has it
	const HeroPtr &getHero() const { return hero_; }

	void setHandle(std::function<void(const Hero &hero)> handler) { handler_ = std::move(handler); } // it ends with this head
	void enabledDetail(bool opens) { opensDetail_ = opens; } // off where what the head lies in is tapped
	void showDetail() const;

protected:
	heroHeadBox(Node &on, const char *layout);
	virtual void onBtnSelectHero();

private:
	virtual void fill(const Hero &) {} // what else a larger head shows

	HeroPtr hero_;
	std::function<void(const Hero &)> handler_;
	bool opensDetail_ = true;
};

// The same as a card for choosing among heroes, with name and power; its question mark, or a long press, opens the hero's page.
class heroAvatarItem : public heroHeadBox {
public:
	explicit heroAvatarItem(Node &on);

	struct Mark {
		bool isSelected = false, isTicked = false, isRefused = false, isRecommended = false;
		const char *icon = ""; // of the reason why he is refused
	};
	void setMark(const Mark &mark);
	void refuse(); // a tap on who can't be chosen: the reason's sign shakes

private:
	void fill(const Hero &hero) override;
};

} // namespace game
