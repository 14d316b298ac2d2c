#pragma once

#include "engine/node/Node.h"

#include <string>

namespace game {

class Client;

// Plays the game as a person would: finds what is on screen by name, touches it, and lets time pass.
// Scripts (./dev play) and tests use it; it never reaches past the surface.
class Actor {
public:
	explicit Actor(Client &client) : client_(client) {}

	void wait(double seconds);                                // in frames, each after client and server have heard one another
	bool waitFor(std::string_view node, double seconds = 10); // until it is shown
	bool tap(std::string_view node);                    // its middle, once he has seen its screen; false when it isn't there
	void tap(Point world, const Node *meant = nullptr); // at once; meant: it is logged when another node takes the touch
	void drag(Point from, Point to, double seconds = 0.3);

	static Ref<Node> find(std::string_view node);   // the topmost shown one; "Screen/node" for one of a screen
	static std::string text(std::string_view node); // what it says, with all below it
	static Point middleOf(const Node &node);
	static bool hasSeen(const Node &node); // its screen has been there long enough to take his tap

private:
	Client &client_;
};

} // namespace game
