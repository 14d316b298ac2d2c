#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"

namespace game {

struct VideoParam;
extern const VideoParam partnerLight; // around a partner who has come; whoever opens that screen may prepare it

// Base of the screens that celebrate one thing at a time: light and a ribbon, a figure, a few words. A tap goes on.
class Celebration : public basePanel {
public:
	explicit Celebration(Node &layout);
	void onNavigateBack() override { next(); } // as a tap

protected:
	struct Content {
		Value title, text, detail = {}; // deferred texts
		int avatarID = 0;               // the figure of a character, or a picture
		std::string movement = "happy"; // of the figure
		std::string picture = {};
		int stars = 0;
		bool isNew = false;
		std::vector<ItemInfo> items = {};
	};
	void celebrate(const Content &content);
	virtual void next() { closePanel(); } // the player has seen it
};

// Heroes who have joined, or troops, one after the other.
class HeroShowView : public Celebration {
public:
	struct Joined {
		int recruitType = 1; // 1 a hero, 2 a troop
		int64_t recruitID = 0;
		bool isNew = true;
		std::string captain = {}; // who leads the troop, if the player knows him
	};
	struct Args {
		std::vector<Joined> dataList;
		static Args from(const Value &data); // {dataList [{recruitType, recruitID, resultTag 0: came twice}]}
	};
	using Celebration::Celebration;
	void onInit(const Args &args);

private:
	void next() override;
	std::vector<Joined> left_; // the next one last
};

} // namespace game
