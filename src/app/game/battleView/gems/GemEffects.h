#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

// Effects of the gem board, by the names of their layouts. They come in dozens at a time, so nodes are kept, hidden and
// standing still, and used again.
class GemEffects : public Owner {
public:
	explicit GemEffects(Ref<Node> container) : container_(std::move(container)) {}
	~GemEffects() { endLife(); }

	static constexpr uint8_t fullShine = 255;
	Ref<Node> getOrCreateGemEffectNode(const std::string &layout, int zOrder); // nothing when there is none
	void pushGemEffectNode(const Ref<Node> &node);
	// Plays it once at that place and takes it back. What it gives may be turned and stretched; nothing when there is none.
	// Its light is as strong as that of all effects just now, and at least as this.
	Ref<Node> play(const std::string &layout, Point at, int zOrder, uint8_t leastShine = 0);
	void clear();
	uint8_t shine = fullShine;

private:
	Ref<Node> container_;
	std::map<std::string, std::vector<Ref<Node>>> pool_;
};

} // namespace game
