#pragma once

#include "engine/node/Node.h"

#include <functional>
#include <optional>

namespace engine {

class Value;

// One finger from its landing to its lifting; the mouse is finger 0. Points are the world's.
struct Touch {
	int id = 0;
	bool endsTyping = false; // it has taken the keyboard from a field
	Point start, previous, current;
	double travel() const { return (current - start).length(); }
};

enum class TouchPhase { began, moved, ended, cancelled };

// A key of the desktop's keyboard going down or up, text that has been typed, or a draft of it.
struct KeyEvent {
	enum Code : int {
		none = 0,
		backspace = 8,
		tab = 9,
		enter = 13,
		escape = 27,
		remove = 127,
		home = 0x4000004a,
		end = 0x4000004d,
		right = 0x4000004f,
		left = 0x40000050,
		down = 0x40000051,
		up = 0x40000052
	};
	int code = none; // of a printing key: its character without shift
	bool pressed = true, shift = false, control = false;
	std::string text; // UTF-8; then there is no code
	// What an input method is still making signs of, as pinyin; it takes the former draft's place. "": none is left. Only who is
	// typed into hears of it.
	std::optional<std::string> draft;
};

struct ButtonSound {
	std::string cue;
	std::string category; // instead of a cue: a place in the sound list
	int index = 0;
	double delay = 0;
};

// What the app adds to every button; the engine knows nothing of links, cues and languages.
struct ButtonHooks {
	std::function<bool()> isLinkDown;
	std::function<void(const ButtonSound &)> playSound;
	std::function<void(Node &title, const Value &text, bool upper)> setText; // of deferred texts
	bool clicksBanned = false;
	bool pressed = false; // a button has been touched: until the end of the next frame
};

// Brings touches, and what else comes from a desktop, to those who listen, front to back by their place in the tree.
//
// Who takes "began" gets exactly one ended or cancelled later, whatever has happened to its node
// meanwhile. A taker that swallows ends the round; else those behind are asked too.
class TouchDispatcher {
public:
	struct Listener {
		std::function<bool(const Touch &)> began; // true: taken
		std::function<void(const Touch &)> moved, ended, cancelled;
		bool swallow = false;
		int priority = 0;     // below 0: before the tree; above: after it; 0: by place
		bool watches = false; // is asked also about what a node inside its own has swallowed: scroll views, who may claim it
	};
	using Id = uint64_t;

	TouchDispatcher();
	~TouchDispatcher();

	Id listen(Node &node, Listener listener); // ends with the node
	// All fingers in one call: those that have just landed or lifted, or all that are down when one has moved.
	using Fingers = std::vector<Touch>;
	Id listenAll(Node &node, std::function<bool(TouchPhase, const Fingers &)> callback, bool swallow = false, int priority = 0);
	Id listenWheel(Node &node, std::function<bool(Point cursor, Point amount)> callback); // true: taken
	Id listenKeys(Node &node, std::function<bool(const KeyEvent &)> callback);            // the latest is asked first
	// One node at a time has the keyboard and is asked before all others. It loses it to the next one, by a touch elsewhere and
	// with its end.
	void takeKeys(Node &node, std::function<bool(const KeyEvent &)> keys, std::function<void()> lost);
	void dropKeys(const Node &node); // calls lost
	const Node *keysNode() const;    // who is typed into; the window brings up what it has for that
	void remove(Id id);
	void setSwallow(Id id, bool swallow);
	void setEnabled(Id id, bool enabled);

	// From the window, or from a script that plays the game.
	void touch(int finger, TouchPhase phase, Point world);
	void wheel(Point cursor, Point amount);
	bool key(const KeyEvent &event);                // whether somebody took it
	std::vector<Node *> takersOf(int finger) const; // whose listeners follow that running touch
	const Touch *running(int finger) const;         // null when it isn't down
	// The running touch does nothing as a tap, but may still become a drag: lifted no further away, it is "cancelled" for all.
	void refuseTap(int finger, double farthest);
	// Takes the running touches of a listener away from it: it gets "cancelled".
	void cancel(Id id);
	void cancelAll();
	void cancelIn(const Node &node); // of it and all below it
	// The listener, a taker of that touch, wants it for itself: takers inside its node and watchers around it get "cancelled".
	void claim(int finger, Id id);

	ButtonHooks buttons;

private:
	struct Entry;
	using Entries = std::vector<std::shared_ptr<Entry>>;
	struct Running {
		Touch touch;
		Entries takers;
		double noTapWithin = -1; // of where it has begun
	};
	struct Focus {
		Node *node = nullptr;
		Owner::Life life;
		std::function<bool(const KeyEvent &)> keys;
		std::function<void()> lost;
	};
	Entry *find(Id id) const;
	Id add(Node &node, Entry entry);
	Entries frontToBack(bool (*wanted)(const Entry &)) const;
	static void end(const std::shared_ptr<Entry> &taker, const Touch &touch, TouchPhase phase);
	template <class Which> void takeAway(Running &running, Which which);

	Entries entries_; // by age
	std::vector<std::shared_ptr<Running>> running_;
	Focus focus_;
	Id lastId_ = 0;
	size_t checkAt_ = 64; // with so many entries those of ended nodes are dropped
};

} // namespace engine
