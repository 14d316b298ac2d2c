#pragma once

#include "engine/draw/Sprite.h"
#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// A light where a bar ends: it goes along, and isn't seen on an empty or a full one.
//
//	child("progressBuild")->as<BarLight>();
class BarLight : public View {
public:
	explicit BarLight(Node &bar);

private:
	void follow();
	ProgressBar &bar_;
	Ref<Sprite> light_ = make<Sprite>("fx_glow_holy");
};

} // namespace game
