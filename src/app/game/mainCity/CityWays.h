#pragma once

#include "engine/node/View.h"
#include "engine/widget/Button.h"

#include <optional>
#include <vector>

namespace game {

class MainCityView;

// The arrows at the edges of the city's screen. They lead to its ends until a finger has moved it for the first time.
//
// Each is seen while there is more beyond its edge. They keep off the houses' signs and the chat's last words, and go while a
// guide leads.
class CityWays : public View {
public:
	explicit CityWays(Node &ways) : View(ways) {}
	void showOn(const MainCityView &screen); // unless the player knows already

private:
	struct Way {
		Ref<Button> arrow;
		Ref<Node> end; // the last house there
		int side;      // -1 left, 1 right
	};
	void lead(const Way &way);
	void follow(double passed); // each frame
	bool hasOtherRoom();        // since the last one: another window, or the chat has come or gone
	void watchFinger();         // who has moved the city himself needs no arrows any more
	void placeArrows();         // at the window's edges, as the city stands now
	NodeList signs() const;
	Ref<Node> chat() const;

	const MainCityView *screen_ = nullptr;
	std::vector<Way> ways_;
	std::pair<Size, bool> room_;    // of the window, and whether the chat takes some of it
	std::optional<double> stoodAt_; // the city, since only a finger can move it
	double leadsFor_ = 0;           // seconds in which an arrow, and no finger, moves it
};

} // namespace game
