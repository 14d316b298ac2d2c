#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"

namespace game {

// A small box beside a tapped thing that says what it is, with an arrow at it. The next touch closes it, wherever it
// goes.
//
//	resourceMsgUtil::showResTabView(info, *button);                                      // anything that is won or owned
//	gUIMgr->showBox<ResourceTips>()->show({.title = 770001, .desc = 770002}, *button);   // texts of one's own
class ResourceTips : public basePanel {
public:
	struct Request {
		Value title, desc; // texts, deferred texts or their ids
		Value titleParam, descParam;
		Value titleStyles, descStyles;
		std::optional<double> maxWidth; // of the description; the box stays as wide as it is
		bool canSetHeight = false;      // the box becomes as small as the description
		bool notSetHeight = false;      // the description keeps its height
		Point arrowShift;
		std::optional<double> objCountScaleY; // of the anchor, instead of its parent's
		bool isStamina = false;               // tells when it will be full again

		static Request of(const ItemInfo &thing);
	};
	struct Args {
		ItemInfo thing;
		static Args from(const Value &entry) { return {ItemInfo::from(entry)}; }
	};
	explicit ResourceTips(Node &layout);
	void onInit(const Args &args);

	void init(const Request &request);
	void adjustTips(Node &anchor);
	void countdownLogic(); // every second
	void show(const Request &request, Node &anchor);
	Point getTopPosition() const { return nodeTips->getPosition(); }

private:
	Ref<Node> nodeTips = child("nodeTips"), sp_direction = child("sp_direction");
	Ref<Label> labTitle = child<Label>("labTitle"), labDesc = child<Label>("labDesc");
	Request request_;
	Scheduler::Handle countdown_ = 0;
};

// Puts such a box above a node, or below it where there is no room, and the arrow between them.
void placeTips(Node &nodeTips, Node &arrow, Node &anchor, Point arrowShift = {}, std::optional<double> objCountScaleY = {});

namespace resourceMsgUtil {

enum class ViewType { SIMPLE = 1, DETAIL };
// DETAIL shows items, heroes, partners, troops and skins large; SIMPLE tells of anything what fits beside it.
void showResTabView(const ItemInfo &thing, Node &targetObj, ViewType viewType = ViewType::DETAIL, Point arrowShift = {});
void ZadaDCheckSkin(const ItemInfo &skin); // how one looks who wears it
// An item of the bag: what it is, and where there is more.
void showItemTips(const ItemInfo &item, Node &targetObj, Point arrowShift = {});

} // namespace resourceMsgUtil

} // namespace game
