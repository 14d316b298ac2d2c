#pragma once

#include "engine/layout/Kinds.h"
#include "engine/layout/Layouts.h"
#include "engine/layout/Placing.h"
#include "engine/layout/Timeline.h"

namespace engine {

struct Blueprint {
	struct Setting {
		const LayoutKind::Property *property;
		LayoutKind::Apply apply;
	};

	const LayoutKind *kind = nullptr;
	std::string name;
	bool inherited = false;        // came with the layout that this one stands on
	std::vector<Setting> settings; // in the order in which they are applied
	Placing placing;
	std::vector<Blueprint> children;
	std::vector<std::shared_ptr<const Clip>> clips; // its timelines
	bool usesName = false;

	std::string mask; // the name of the sprite that masks this node and all below it

	bool keepsSides = false; // never stands the other way round, nor does what is in it

	Ref<Node> make() const; // the whole tree

private:
	using Masked = std::vector<std::pair<Ref<Node>, const std::string *>>;
	Ref<Node> make(Node *parent, Masked &masked, bool mirrored) const;
};

// Turns the lines of a layout into its blueprint.
class BlueprintReader {
public:
	BlueprintReader(Layouts &owner, std::string file, std::string user)
		: owner_(owner), file_(std::move(file)), user_(std::move(user))
	{
	}
	std::shared_ptr<Blueprint> read(const std::string &name, std::string_view text);
	std::shared_ptr<Blueprint> read(const std::string &name, const Line &root);
	bool usesName() const { return usesName_; } // "$name" stands in it, so that it differs for each user

private:
	void report(int line, const std::string &problem) const;
	void readChildren(Blueprint &parent, const std::vector<Line> &lines);
	void readNode(Blueprint &parent, const Line &line);
	void readTimeline(Blueprint &parent, const Line &line);
	void readTrack(Clip &clip, const Line &line);
	// Kind, name and what the node stands on; gives the number of words that say them.
	size_t readHead(const Line &line, const LayoutKind *&kind, std::string &name, std::string &base) const;
	Blueprint begin(const LayoutKind *kind, const std::string &base, int line);
	void applyWords(Blueprint &node, const std::vector<Word> &words, size_t from, int line);
	void applyStyles(Blueprint &node, std::string_view names, int line);
	void applySetting(Blueprint &node, const std::string &name, std::string value, int line);

	Layouts &owner_;
	std::string file_, user_;
	bool usesName_ = false;
	int depth_ = 0; // of styles that stand on one another
};

} // namespace engine
