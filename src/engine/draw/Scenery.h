#pragma once

#include "engine/draw/Atlas.h"
#include "engine/draw/Sprite.h"

#include <deque>
#include <functional>
#include <map>

namespace engine {

struct Art;

// The large pictures of landscapes and buildings, which take long to paint. Nobody paints them before they are seen or
// a screen asks ahead; each drawing paints only a few. They stay, in textures of their own.
class Scenery {
public:
	using Draw = std::function<std::optional<Art>(const std::string &name)>;
	explicit Scenery(Draw draw) : draw_(std::move(draw)) {}

	Ref<SpriteFrame> frame(const std::string &name); // nothing as yet, when this drawing has painted enough
	void paintAhead(const std::vector<std::string> &names);
	bool isReady() const { return ahead_.empty(); }

	void beginDrawing(double seconds) // that it may spend here: one picture is always painted, except for 0
	{
		left_ = seconds;
		mayPaint_ = seconds > 0;
	}
	void endDrawing();                                     // now and then paints ahead, if nothing else was painted

private:
	Ref<SpriteFrame> paint(const std::string &name);

	Draw draw_;
	Atlas atlas_;
	std::map<std::string, Ref<SpriteFrame>> frames_;
	std::deque<std::string> ahead_;
	double left_ = 0;
	bool hasPainted_ = false, mayPaint_ = false;
	int drawings_ = 0;
};

// A sprite of the scenery: "Scenery wall 300,200 picture=city_wall_1". It has its size before it is painted.
class ScenerySprite : public Sprite {
public:
	const char *kind() const override { return "Scenery"; }
	void setPicture(const std::string &name);
	const std::string &getPicture() const { return name_; }

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<ScenerySprite>(); }
	void copyTo(Node &copy) const override;

private:
	std::string name_;
};

} // namespace engine
