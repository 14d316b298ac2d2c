#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"

#include <vector>

namespace game {

class CouncilHeroItem;

// All ministers by their posts, the highest first. It comes to the one who can be promoted, and after a promotion goes along to
// the new post.
class CouncilOverviewView : public basePanel {
public:
	explicit CouncilOverviewView(Node &layout);
	void onInit();
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "rise": the first minister who can

private:
	class GroupItem;
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override { updateCurView(); }
	std::vector<CouncilCtrl::Group> getGroups() const; // of the page
	void updateCurView();
	void jumpToSomebody();
	void jumpTo(int post, int heroID);
	void forHero(int heroID, const std::function<void(CouncilHeroItem &)> &what) const;

	commonTableUI pages_;
	int page_ = CouncilConfig::CouncilType::ALL;
	commonScrollView &list_ = *child<ScrollView>("scrollView")->as<commonScrollView>();
	std::vector<int> promoted_; // while another screen covered this one
};

} // namespace game
