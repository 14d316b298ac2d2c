#pragma once

#include "app/game/commonView/heads/heroHeadBox.h"
#include "engine/widget/ScrollView.h"

namespace game {

// One party's five heroes in a row, for lists of parties: cellsOf<TroopSelectListItem>(row, parties).
class TroopSelectListItem : public View {
public:
	using Record = std::vector<int>; // heroes by place; 0: the place is free
	using Handler = std::function<void(int position, int heroID)>;
	explicit TroopSelectListItem(Node &on);

	void init(const Record &party, int /*index*/ = 0) { initData(party); }
	void initData(const Record &party);
	void setHandle(Handler handler) { handler_ = std::move(handler); } // a hero was tapped
	void setScroll(const Ref<ScrollView> &list);                       // whose drags are no taps

private:
	heroHeadBox &head(int position) const;

	Handler handler_;
};

} // namespace game
