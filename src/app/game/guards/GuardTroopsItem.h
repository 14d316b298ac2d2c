#pragma once

#include "app/game/guards/guardLooks.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A troop of the guard as a card: in the barracks it tells its parties, among those to annex it can be ticked.
class GuardTroopsItem : public View {
public:
	struct Record {
		GuardTroopPtr troop;
		guards::Parties parties;
	};
	explicit GuardTroopsItem(Node &card);
	void init(const Record &record, int index = 0);
	void setTapped(std::function<void(const Record &)> tapped) { tapped_ = std::move(tapped); }
	void setScroll(const Ref<ScrollView> &list) { child<Button>("btnDetail")->setCheckScroll(list); }
	void setPicked(bool isPicked);
	void showAsMaterial(bool isPicked); // for another troop: who stands in a party can't go
	const GuardTroopPtr &troop() const { return record_.troop; }
	void runSwallowedAni(); // it goes up in another troop

private:
	void darken(bool isDark);
	Record record_;
	std::function<void(const Record &)> tapped_;
};

// All of the player's troops of a camp (0: of all), those in a party first.
std::vector<GuardTroopsItem::Record> guardCards(int camp);

} // namespace game
