#pragma once

#include "app/common/ui/baseView.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A minister in the council's lists: who it is, which post it holds, what it knows, and a way to more knowledge. A tap opens
// CouncilPromotedView. Heroes whom one hasn't got yet are shown as well, and say so.
class CouncilHeroItem : public baseView {
public:
	explicit CouncilHeroItem(Node &cell);
	void updateUI(int heroID); // 0: an empty place
	void reUpdateUI() { updateUI(heroID_); }
	void updateHeroUpLevel(); // it has been promoted
	int getMinisterID() const { return heroID_; }
	void setScroll(const Ref<ScrollView> &list);

	static bool checkUp(int heroID);        // it can be appointed or promoted; else says why not
	static void onKnowledgeAdd(int heroID); // asks how many books of knowledge it shall get

private:
	void open();
	int heroID_ = 0;
};

} // namespace game
