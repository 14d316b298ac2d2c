#include "engine/layout/Blueprint.h"

#include "engine/base/Faults.h"
#include "engine/layout/Mirror.h"
#include "engine/text/Fonts.h"

namespace engine {

Ref<Node> Blueprint::make() const
{
	Masked masked;
	Ref<Node> root = make(nullptr, masked, fonts().isRightToLeft());
	for (auto &[node, sprites] : masked)
		if (Ref<Node> sprite = root->find(*sprites)) {
			node->setMask(sprite);
			node->setMaskCascadeEx(true, true);
		} else {
			reportOnce(root->getName() + "/" + *sprites, root->getName() + ": there is no \"" + *sprites + "\" to mask with");
		}
	return root;
}

Ref<Node> Blueprint::make(Node *parent, Masked &masked, bool mirrored) const
{
	mirrored = mirrored && !keepsSides;
	Ref<Node> node = kind->make();
	node->setName(name);
	node->setAnchorPoint(parent ? Point{0.5, 0.5} : Point{0, 0});
	for (auto &setting : settings)
		setting.apply(*node);
	if (placing.width || placing.height) {
		Size size = kind->isText ? Size() : node->getContentSize();
		node->setContentSize(placing.width.value_or(size.width), placing.height.value_or(size.height));
	}
	Placing at = placing;
	if (fonts().isRightToLeft())
		mirrorText(*node);
	if (mirrored) {
		mirrorInside(*node);
		if (parent)
			mirror(at, *node, parent->getContentSize().width);
	}
	node->setPosition(at.x.value_or(0), at.y.value_or(0));
	if (parent)
		parent->addChild(node);
	Alignment alignment{at.alignX, at.alignY, kind->isText};
	for (auto [axis, fixed] : {std::pair(&alignment.x, placing.x), {&alignment.y, placing.y}})
		if (axis->share && axis->to == Alignment::To::none && !fixed)
			axis->to = Alignment::To::middle;
	if (alignment.isUsed())
		node->as<Aligned>()->set(alignment);
	for (auto &child : children)
		child.make(node.get(), masked, mirrored);
	if (!clips.empty()) {
		auto manager = engine::make<AnimationManager>();
		for (auto &clip : clips)
			manager->add(clip);
		node->addChild(manager, 0, "_animationManager");
	}
	if (!mask.empty())
		masked.emplace_back(node, &mask);
	return node;
}

void BlueprintReader::report(int line, const std::string &problem) const
{
	if (std::string text = file_ + ":" + std::to_string(line) + ": " + problem; owner_.told_.insert(text).second)
		reportFault(text);
}

std::shared_ptr<Blueprint> BlueprintReader::read(const std::string &name, std::string_view text)
{
	auto lines = readLines(text, [&](int line, const std::string &problem) { report(line, problem); });
	if (lines.empty()) {
		report(1, "the layout is empty");
		lines.push_back({1, {{name, {}, true, false}}, {}});
	}
	const LayoutKind *kind = nullptr;
	std::string own, base;
	readHead(lines[0], kind, own, base);
	if (own != name)
		report(lines[0].number, "the layout calls itself \"" + own + "\", not like its file");
	for (size_t i = 1; i < lines.size(); i++)
		report(lines[i].number, "this line stands outside the layout's root; indent it");
	return read(name, lines[0]);
}

std::shared_ptr<Blueprint> BlueprintReader::read(const std::string &name, const Line &root)
{
	const LayoutKind *kind = nullptr;
	std::string own, base;
	size_t head = readHead(root, kind, own, base);
	auto result = std::make_shared<Blueprint>(begin(kind, base, root.number));
	applyWords(*result, root.words, head, root.number);
	readChildren(*result, root.deeper);
	result->name = name;
	result->usesName = usesName_;
	auto &placing = result->placing;
	if (!placing.width && !placing.height && !placing.alignX.share && !placing.alignY.share)
		readSize("fill", placing); // a screen is as large as it can be
	return result;
}

void BlueprintReader::readChildren(Blueprint &parent, const std::vector<Line> &lines)
{
	for (auto &line : lines)
		readNode(parent, line);
}

namespace {

void markInherited(Blueprint &node)
{
	for (auto &child : node.children) {
		child.inherited = true;
		markInherited(child);
	}
}

// The parent of the nearest inherited node of that name, and its place there.
std::pair<Blueprint *, size_t> findInherited(Blueprint &root, std::string_view name)
{
	std::vector<Blueprint *> level{&root}, next;
	for (; !level.empty(); level.swap(next), next.clear())
		for (Blueprint *node : level)
			for (size_t i = 0; i < node->children.size(); i++) {
				if (node->children[i].inherited && node->children[i].name == name)
					return {node, i};
				next.push_back(&node->children[i]);
			}
	return {nullptr, 0};
}

bool isPlacing(const Word &word)
{
	Placing ignored;
	return word.plain() && (readPlace(word.text, ignored) || readSize(word.text, ignored));
}

} // namespace

size_t BlueprintReader::readHead(const Line &line, const LayoutKind *&kind, std::string &name, std::string &base) const
{
	auto &words = line.words;
	auto isName = [&](size_t i) {
		return i < words.size() && !words[i].hasValue &&
			   (words[i].quoted || i == 0 || (words[i].text != ":" && !isPlacing(words[i])));
	};
	size_t at = 0;
	if (words[0].plain() && (kind = LayoutKind::find(words[0].text)))
		at++;
	if (isName(at))
		name = words[at++].text;
	// two names in a row: the first was meant as a kind
	if (!kind && isName(at) && !name.empty() && name[0] >= 'A' && name[0] <= 'Z' &&
		!LayoutKind::find("Node")->property(words[at].text)) {
		report(line.number, "there is no kind \"" + name + "\"; a plain node stands in");
		kind = LayoutKind::find("Node");
		name = words[at++].text;
	}
	if (at < words.size() && words[at].plain() && words[at].text == ":") {
		if (isName(++at))
			base = words[at++].text;
		else
			report(line.number, "after the colon comes the name of a layout");
	}
	return at;
}

Blueprint BlueprintReader::begin(const LayoutKind *kind, const std::string &base, int line)
{
	Blueprint node;
	if (!base.empty()) {
		if (auto found = owner_.blueprint(base, user_)) {
			usesName_ |= found->usesName;
			node = *found;
			markInherited(node);
			if (kind && kind != node.kind)
				report(line, "\"" + base + "\" is a " + node.kind->name + ", no " + kind->name);
			return node;
		}
		report(line, "there is no layout \"" + base + "\" to stand on");
	}
	node.kind = kind ? kind : LayoutKind::find("Node");
	std::vector<const LayoutKind *> above; // a style named like a kind is for all nodes of that kind
	for (auto of = node.kind; of; of = LayoutKind::find(of->parent))
		above.insert(above.begin(), of);
	for (auto of : above)
		if (owner_.style(of->name))
			applyStyles(node, of->name, line);
	return node;
}

void BlueprintReader::readNode(Blueprint &parent, const Line &line)
{
	if (line.words[0].plain() && line.words[0].text == "-") { // "- btnClose": the inherited one is not wanted
		for (size_t i = 1; i < line.words.size(); i++)
			if (auto [holder, place] = findInherited(parent, line.words[i].text); holder)
				holder->children.erase(holder->children.begin() + static_cast<std::ptrdiff_t>(place));
			else
				report(line.number, "there is no \"" + line.words[i].text + "\" to leave out");
		return;
	}
	if (line.words[0].plain() && line.words[0].text[0] == '@')
		return readTimeline(parent, line);
	const LayoutKind *kind = nullptr;
	std::string name, base;
	size_t head = readHead(line, kind, name, base);
	Blueprint *node = nullptr;
	if (!kind && base.empty() && !name.empty())
		if (auto [holder, place] = findInherited(parent, name); holder)
			node = &holder->children[place];
	if (!node) {
		parent.children.push_back(begin(kind, base, line.number));
		node = &parent.children.back();
		node->name = name;
		node->inherited = false;
	}
	applyWords(*node, line.words, head, line.number);
	readChildren(*node, line.deeper);
}

// "@show 30", and below it a line for each track and for the events. One that the layout has already is
// changed: another length, other events, tracks in place of those of the same node and property.
void BlueprintReader::readTimeline(Blueprint &parent, const Line &line)
{
	std::string name = line.words[0].text.substr(1);
	bool servesAll = name == "$name";
	if (servesAll) {
		name = user_;
		usesName_ = true;
	}
	auto at = std::find_if(parent.clips.begin(), parent.clips.end(), [&](auto &clip) { return clip->name == name; });
	auto clip = at == parent.clips.end() ? std::make_shared<Clip>() : std::make_shared<Clip>(**at);
	clip->name = name;
	clip->servesAll |= servesAll;
	try {
		if (line.words.size() > 2 || (line.words.size() < 2 && at == parent.clips.end()))
			throw std::invalid_argument("a timeline is \"@name frames\"");
		if (line.words.size() == 2)
			clip->frames = readSetting<double>(line.words[1].text);
	} catch (const std::invalid_argument &problem) {
		report(line.number, problem.what());
	}
	if (std::any_of(line.deeper.begin(), line.deeper.end(), [](auto &track) { return track.words[0].text == "event"; }))
		clip->events.clear();
	for (auto &track : line.deeper)
		readTrack(*clip, track);
	std::stable_sort(clip->events.begin(), clip->events.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
	if (at == parent.clips.end())
		parent.clips.push_back(clip);
	else
		*at = clip;
}

void BlueprintReader::readTrack(Clip &clip, const Line &line)
{
	using Property = Clip::Property;
	static const std::map<std::string_view, Property> properties{{"x", Property::x},
																 {"y", Property::y},
																 {"move", Property::position},
																 {"scale", Property::scale},
																 {"rotation", Property::rotation},
																 {"opacity", Property::opacity},
																 {"skew", Property::skew},
																 {"color", Property::color},
																 {"hidden", Property::hidden},
																 {"picture", Property::picture}};
	auto &words = line.words;
	try {
		bool events = words[0].plain() && words[0].text == "event";
		Clip::Track track;
		if (!events) {
			auto property = words.size() > 1 ? properties.find(words[1].text) : properties.end();
			if (property == properties.end() || words[0].hasValue)
				throw std::invalid_argument("a track is \"node property frame=value ...\", with x, y, move, scale, rotation, "
											"opacity, skew, color, hidden or picture");
			track.property = property->second;
			if (words[0].text != ".")
				track.path = words[0].text;
		}
		for (size_t i = events ? 1 : 2; i < words.size(); i++) {
			auto &word = words[i];
			if (word.text == "ease") {
				if (!Easing::isKnown(word.value))
					throw std::invalid_argument("there is no easing \"" + word.value + "\"");
				track.easing = Easing::named(word.value);
				continue;
			}
			double frame = readSetting<double>(word.text);
			if (events) {
				clip.events.push_back({frame, word.value});
				continue;
			}
			Clip::Key key{frame, {}, word.value, {}};
			if (track.property == Property::color) {
				Color color = readSetting<Color>(word.value);
				key.value = {double(color.r), double(color.g), double(color.b), 255};
			} else if (track.property == Property::hidden) {
				key.value = {readSetting<bool>(word.value) ? 1.0 : 0.0};
			} else if (track.property != Property::picture) {
				Point point = readSetting<Point>(word.value);
				key.value = {point.x, point.y};
			}
			if (!track.keys.empty() && frame <= track.keys.back().frame)
				throw std::invalid_argument("keys stand in the order of their frames");
			track.keys.push_back(std::move(key));
		}
		std::erase_if(clip.tracks,
					  [&](auto &known) { return !events && known.path == track.path && known.property == track.property; });
		if (!track.keys.empty())
			clip.tracks.push_back(std::move(track));
	} catch (const std::invalid_argument &problem) {
		report(line.number, problem.what());
	}
}

void BlueprintReader::applyWords(Blueprint &node, const std::vector<Word> &words, size_t from, int line)
{
	for (size_t i = from; i < words.size(); i++) // styles first: what the line itself says counts
		if (words[i].hasValue && words[i].text == "style")
			applyStyles(node, words[i].value, line);
	for (size_t i = from; i < words.size(); i++) {
		auto &word = words[i];
		if (word.quoted)
			report(line, "a text needs a property: text=\"" + word.text + "\"");
		else if (word.hasValue && word.text == "style")
			continue;
		else if (word.hasValue)
			applySetting(node, word.text, word.value, line);
		else if (!readPlace(word.text, node.placing) && !readSize(word.text, node.placing))
			applySetting(node, word.text, "yes", line);
	}
}

void BlueprintReader::applyStyles(Blueprint &node, std::string_view names, int line)
{
	while (!names.empty()) {
		auto end = std::min(names.find(','), names.size());
		auto name = names.substr(0, end);
		names.remove_prefix(std::min(end + 1, names.size()));
		auto style = owner_.style(name);
		if (!style) {
			report(line, "there is no style \"" + std::string(name) + "\"");
		} else if (depth_ > 8) {
			report(line, "the style \"" + std::string(name) + "\" stands on itself");
		} else {
			depth_++;
			applyStyles(node, style->base, line);
			applyWords(node, style->words, 0, line);
			depth_--;
		}
	}
}

// The element whose word is in a name; else the one that its last number comes to, always the same.
static std::string elementIn(std::string_view name)
{
	constexpr std::string_view elements[] = {"fire", "ice", "nature", "holy", "dark"};
	for (auto element : elements)
		if (auto at = name.find(element); at != name.npos && (at == 0 || name[at - 1] == '_'))
			return std::string(element);
	size_t number = 0;
	for (size_t i = 0; i < name.size(); i++)
		if (std::isdigit(static_cast<unsigned char>(name[i])))
			number = (i && std::isdigit(static_cast<unsigned char>(name[i - 1])) ? number * 10 : 0) +
					 static_cast<size_t>(name[i] - '0');
	return std::string(elements[number % std::size(elements)]);
}

void BlueprintReader::applySetting(Blueprint &node, const std::string &name, std::string value, int line)
{
	if (name == "mask") {
		node.mask = value;
		return;
	}
	if (name == "mirrored") {
		node.keepsSides = value == "no";
		return;
	}
	auto property = node.kind->property(name);
	if (!property) {
		report(line, "a " + node.kind->name + " has no \"" + name + "\"");
		return;
	}
	for (auto &[word, stands] : {std::pair<std::string_view, std::string>{"$name", user_}, {"$element", elementIn(user_)}})
		if (auto at = value.find(word); at != value.npos) {
			value.replace(at, word.size(), stands);
			usesName_ = true;
		}
	try {
		Blueprint::Setting setting{property, property->read(value)};
		int place = node.kind->place(*property);
		auto at = node.settings.begin();
		while (at != node.settings.end() && node.kind->place(*at->property) < place)
			++at;
		if (at != node.settings.end() && at->property == property)
			*at = std::move(setting);
		else
			node.settings.insert(at, std::move(setting));
	} catch (const std::invalid_argument &problem) {
		report(line, name + ": " + problem.what());
	}
}

} // namespace engine
