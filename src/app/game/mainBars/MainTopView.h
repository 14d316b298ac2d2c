#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/mainBars/TopBarData.h"

#include <map>

namespace game {

class MainTopResItem;

// The bar along the upper edge: way back, title, rules, and what the player owns, each with a way to more.
//
// There is one for all screens; topBarPanel brings it and says what it shows.
class MainTopView : public basePanel {
public:
	struct Args : TopBarData {};
	explicit MainTopView(Node &layout);
	void onInit(const TopBarData &data);
	void onInit(const Args &data) { onInit(static_cast<const TopBarData &>(data)); }

	void playShowAction();
	void playHideAction();
	void showDirectly();
	void chooseStyle(int style);
	void refreshTitle(const Value &title);
	void initTopRes(std::vector<int64_t> ids);
	int nStyle = 0;
	std::vector<int64_t> resType;

	std::optional<Point> getResIconPosition(int64_t id) const; // in the world; none: it isn't shown
	void startResBtnSwallowAni(int64_t id, int64_t amount);    // takes in what has flown there, and counts up to the amount
	void stopAllResBtnSwallowAni();
	void updateResouce(int64_t id, int64_t amount);

private:
	void onMessageListener() override;
	void onNavigateBack() override {}
	void refreshAll();
	MainTopResItem *item(int64_t id) const;

	Ref<Node> nodeBar = child("nodeBar"), rowRes = child("rowRes");
	std::optional<int> detailType;
	bool isSwallowRes = false;
};

} // namespace game
