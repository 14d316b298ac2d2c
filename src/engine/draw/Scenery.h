#pragma once

#include "engine/draw/Atlas.h"
#include "engine/draw/Sprite.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>

namespace engine {

struct Art;

// The large pictures of landscapes and buildings, which take long to paint. Nobody paints them before they are seen or
// a screen asks ahead; other threads do it, and each drawing takes over what is ready. They stay, in textures of their own,
// until somebody has them forgotten.
class Scenery {
public:
	using Painting = std::function<std::optional<Art>()>; // done on any thread
	using Prepare = std::function<Painting(const std::string &name)>;
	explicit Scenery(Prepare prepare);
	~Scenery(); // what is being painted is waited for

	Ref<SpriteFrame> frame(const std::string &name);              // nothing as yet while it is painted
	void reload(const std::string &name, const Art &art);         // the finer picture has come: who shows it changes to it
	bool isShown(const std::string &name) const;                  // the smaller one is
	void forget(const std::string &name) { frames_.erase(name); } // painted anew when it is seen again
	void paintAhead(const std::vector<std::string> &names);
	bool isPainting() const { return !missing_.empty() || !ordered_.empty(); } // what is seen now will look otherwise soon
	bool hasGaps() const { return !missing_.empty(); }                         // in the last drawing

	static constexpr double untilPainted = 1e9;
	void beginDrawing(double seconds); // that taking over may last; or all that is seen is waited for
	void endDrawing();                 // what was missing is painted next, then what was asked ahead

private:
	struct Painters;
	void order(const std::string &name);
	void takeOver(double seconds);

	Prepare prepare_;
	Atlas atlas_{1024, 1e9}, finer_{1024, 1e9};      // landscapes have many large pictures
	std::map<std::string, Ref<SpriteFrame>> frames_; // an empty one for a name without a picture, which has been reported
	std::set<std::string> ordered_;
	std::vector<std::string> missing_; // in this drawing
	std::deque<std::string> ahead_;
	bool waits_ = false;
	std::unique_ptr<Painters> painters_;
};

// A sprite of the scenery: "Scenery wall 300,200 picture=city_wall_1". It has its size before it is painted.
class ScenerySprite : public Sprite {
public:
	const char *kind() const override { return "Scenery"; }
	void setPicture(const std::string &name);
	const std::string &getPicture() const { return name_; }

	// Of a land much larger than the screen: what has been out of sight for so many drawings gives its memory back.
	void setForgotten(bool flag) { isForgotten_ = flag; }
	static constexpr int drawingsKept = 600;

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<ScenerySprite>(); }
	void copyTo(Node &copy) const override;

private:
	std::string name_;
	bool isForgotten_ = false;
	int unseen_ = 0; // drawings since it was in sight
};

} // namespace engine
