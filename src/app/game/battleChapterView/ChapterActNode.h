#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// Over a world's map, while the event is on there: how long it lasts, and how many raiders have been caught today. Taps lead to
// what they leave, and to the list of those who were caught.
class ChapterActNode : public baseView {
public:
	explicit ChapterActNode(Node &layout);
	void setMapType(int world);
	void slideIn(double later); // once the world is seen

private:
	void onMessageListener() override;
	void updateInfo();

	int world_ = 0;
};

// The way to the event's own box where the banner isn't: over the other world's map, and before the event begins.
class VikingEntranceNode : public baseView {
public:
	explicit VikingEntranceNode(Node &layout);
	void setMapType(int world);

private:
	void onMessageListener() override;
	void update();

	int world_ = 0;
};

} // namespace game
