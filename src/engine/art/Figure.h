#pragma once

#include "engine/base/Geometry.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What moves: bones in a tree, pictures on them from behind to the front, and movements. Read from a text file of
// res/spine, whose README tells the words; shared by all who show it, and never changed afterwards.
//
// All of it stands on one drawing board, y down, on which the art recipes draw the pictures too. So a bone is a point
// of the drawing, and a figure at rest is its pictures drawn over one another. A movement turns, shifts and stretches
// what hangs on the bones; a picture on several bones bends between them.
class Figure {
public:
	enum Channel : uint8_t {
		x,
		y,
		turn,
		scaleX,
		scaleY,
		sizeX,
		sizeY,
		channels
	}; // size: of what the bone carries, but not of its children
	enum Shade : uint8_t { alpha, red, green, blue, shades }; // of a slot

	struct Bone {
		std::string name;
		int parent = -1; // stands before it in the list
		Point at;        // on the board
		Point tip;       // where what hangs on it ends
		int with = -1;   // it turns along with that one, by such a part, and is as large
		double part = 0;
	};
	struct Slot {
		std::string name;
		std::vector<int> bones; // one, or those between which its picture bends
		int picture = -1;       // of pictures; -1: none
	};
	struct Key {
		float time, value, slope = 0;
		char way = 0;      // to the next one: 0 smooth, '/' straight, '|' it stays
		bool own = false;  // as the figure stands by itself
		float written = 0; // in the file
	};
	struct Curve { // one of a bone's channels, or of a slot's shades, through a movement
		int target = 0, channel = 0;
		bool fromRest = false; // its values count from the drawing board, whatever the figure's own stance is
		std::vector<Key> keys; // or a wave:
		float wave = 0, phase = 0, count = 1;
		float at(float time, float length) const;
	};
	struct Event {
		double time;
		std::string name;
	};
	struct Movement {
		std::string name;
		double length = 1;
		std::vector<Curve> bones, slots;
		std::vector<std::pair<int, std::vector<Key>>> pictures; // by slot; the values are numbers of pictures
		std::vector<Event> events;                              // by time
	};
	struct Outline { // a shape on a bone, as callers ask for it
		int bone = 0;
		std::vector<Point> corners;
	};

	// How it stands at one moment. 0 is at rest, for scales and colours too; numbers can be mixed.
	struct Pose {
		std::vector<float> bones, slots; // channels a bone, shades a slot
		std::vector<int> pictures;       // a slot; -1: none, kept: as it would be otherwise
		static constexpr int kept = -2;
		void mix(const Pose &to, float part);
		void add(const Pose &other);
	};
	const Pose &atRest() const { return stance_; }                   // with the figure's own stance
	void clear(Pose &pose) const;                                    // of what only adds to others
	void add(const Movement &movement, double time, Pose &to) const; // on top of what is there
	// Where each bone has gone: from the board at rest to the board now.
	void place(const Pose &pose, std::vector<Affine> &bones) const;
	// How much of each of the slot's bones moves a point of the board; as many as the slot has bones.
	void weights(const Slot &slot, Point at, float *into) const;
	Point bend(const Slot &slot, const std::vector<Affine> &bones, Point at) const;

	int bone(std::string_view name) const;                // -1: none
	bool hangsOn(int bone, std::string_view other) const; // or is that one
	int slot(std::string_view name) const;
	const Movement *movement(std::string_view name) const;                                   // by other names too; null: none
	Affine toNode() const { return {unit, 0, 0, -unit, -origin.x * unit, origin.y * unit}; } // from the board

	std::string name;
	Point origin{100, 288};        // where it stands on the board
	double unit = 2.2;             // points a unit of the board
	Rect box{40, 0, 120, 288};     // what it fills on the board; y is its upper edge
	Rect portrait{54, 12, 92, 92}; // what pictures of its head show
	double mix = 0.15;             // seconds in which one movement becomes another
	std::vector<Bone> bones;
	std::vector<Slot> slots;
	std::vector<std::string> pictures; // recipes that draw them
	std::vector<Movement> movements;
	std::vector<std::pair<std::string, std::string>> names; // another name, the movement's
	std::map<std::string, Outline> outlines;
	std::vector<std::string> skins;                        // others whose looks it can take
	std::vector<std::pair<std::string, std::string>> look; // what the recipes are told about it

	// Reads a file; like: gives the figure that it is based on. Errors are logged with their line.
	static std::shared_ptr<const Figure> read(std::string_view name, std::string_view text,
											  const std::function<std::shared_ptr<const Figure>(const std::string &)> &like);

private:
	struct Reader;
	void settle();
	int pictureNumber(const std::string &recipe);
	Pose stance_;
};

} // namespace engine
