#pragma once

#include "engine/node/Node.h"

namespace game {

// The node that a screen stands on. A new screen isn't drawn before all its pictures are painted, so that it doesn't come in
// pieces; what it covers is seen until then. With a page or a scene the whole window keeps its last picture: a page's bars are
// screens of their own, which would come before it, and behind a scene all is black.
class ScreenRoot : public Node {
public:
	static inline double longest = 0.3; // seconds; then it is drawn with what is there

	static bool isPainting();               // pictures that have been asked for aren't there yet
	void showWhenPainted(bool keepsWindow); // those that have been asked for until now
	void awaitPictures();                   // for who copies it now; at once when it has been drawn before

protected:
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	Ref<Node> makeClone() const override { return make<ScreenRoot>(); }

private:
	uint64_t awaited_ = 1; // the last picture that it waits for; 0: it has been drawn
	double until_ = 0;
	bool keepsWindow_ = false;
};

} // namespace game
