#pragma once

#include "engine/node/Node.h"

namespace engine {

// Shows its children only where a stencil draws something, or only where it doesn't. Any node may be the
// stencil; one without a parent belongs to the clipping node from then on, another one stays where it is.
// Without a stencil everything is shown. To clip to a rectangle, use setClippingEnabled().
class ClippingNode : public Node {
public:
	explicit ClippingNode(const Ref<Node> &stencil = nullptr) { setStencil(stencil); }
	const char *kind() const override { return "ClippingNode"; }

	void setStencil(const Ref<Node> &stencil); // also while the old one is in use
	const Ref<Node> &getStencil() const { return stencil_; }
	void setInverted(bool inverted) { inverted_ = inverted; }
	bool isInverted() const { return inverted_; }
	// What the stencil draws counts where its alpha, 0 to 1, is above that; from 1 on its whole shape counts.
	void setAlphaThreshold(double alpha) { threshold_ = alpha; }
	double getAlphaThreshold() const { return threshold_; }

protected:
	void drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last) override;
	Ref<Node> makeClone() const override { return make<ClippingNode>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Ref<Node> stencil_;
	bool inverted_ = false;
	double threshold_ = 1;
};

} // namespace engine
