#pragma once

#include "engine/draw/Sprite.h"

namespace engine {

// A picture that is drawn at run time, and the node that shows it.
//
// Nodes are drawn in the call, as they stand then, whatever hides them or their parents; each counts from the
// lower-left corner of the picture. With the screen's projection kept the whole screen fills the picture instead.
class RenderTexture : public Node {
public:
	RenderTexture(int width, int height);
	const char *kind() const override { return "RenderTexture"; }

	void begin(std::optional<Color> clear = Color{0, 0, 0, 0}); // none: adds to what is there
	void draw(const Ref<Node> &node);                           // between begin() and end()
	void end();
	void drawOnce(const Ref<Node> &node); // all three

	void setWaiting(bool waits) { waits_ = waits; } // off: what is still being painted isn't in it
	void setKeepMatrix(bool keep) { keepMatrix_ = keep; }
	// A region of the screen: where it starts, and how many pixels the screen's points shall have.
	void setVirtualViewport(Point start, const Rect &points, const Rect &pixels);

	void blur(double radius, int passes = 4); // in pixels; each pass goes one way, across or up

	Sprite &getSprite() const { return *sprite_; } // shows the texture; may have a program of its own
	const Ref<Texture> &getTexture() const { return texture_; }
	Pixels read() const;                                               // upright
	bool saveToFile(const std::string &name, bool alpha = true) const; // a PNG in the writable folder

protected:
	void draw(Painter &painter, const DrawState &state, bool) override { drawParts(painter, state); }
	Ref<Node> makeClone() const override { return make<RenderTexture>(texture_->width(), texture_->height()); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Rect view() const;

	Ref<Texture> texture_, second_; // the other one while it is blurred
	Ref<Sprite> sprite_;
	bool keepMatrix_ = false, drawing_ = false, waits_ = true;
	std::optional<Rect> viewport_;
};

// The running scene as a texture; answers once, after this frame.
void captureScreen(const Owner &owner, const std::string &name, std::function<void(bool ok, Ref<Texture> texture)> callback);

} // namespace engine
