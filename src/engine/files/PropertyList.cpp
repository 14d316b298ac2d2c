/*
 * Reads an XML property list by recursive descent. next() goes from tag to tag and leaves the
 * tag's name in tag_ and the text before it in text_; value() starts with its opening tag already
 * read and returns when its end has been read. Failures are thrown as strings, and
 * readPropertyList() puts the line before them.
 */
#include "engine/files/PropertyList.h"

#include <algorithm>
#include <charconv>

namespace engine {

namespace {

constexpr int deepest = 200;

// The few things of XML that such a file holds: tags without attributes of interest, texts, comments.
class Reader {
public:
	explicit Reader(std::string_view text) : all_(text), left_(text) {}

	Value list()
	{
		next();
		// The outer <plist> may be missing. Reading stops after the first value.
		if (tag_ == "plist")
			next();
		return value(0);
	}
	int line() const
	{
		// left_ is what hasn't been read yet, so this counts the line ends before it.
		return 1 + static_cast<int>(std::count(all_.begin(), all_.end() - static_cast<std::ptrdiff_t>(left_.size()), '\n'));
	}

private:
	[[noreturn]] void fail(const std::string &what) const { throw what; }

	void expectEnd(const std::string &of)
	{
		next();
		if (tag_ != "/" + of)
			fail("expected </" + of + ">, found <" + tag_ + ">");
	}

	// The next tag, and the text before it.
	void next()
	{
		text_.clear();
		while (true) {
			size_t open = left_.find('<');
			if (open == left_.npos)
				fail("the list has no end");
			// Text is gathered across comments: "a<!-- x -->b" gives "ab".
			text_ += decoded(left_.substr(0, open));
			left_.remove_prefix(open);
			if (left_.starts_with("<!--")) {
				skipTo("-->");
			} else if (left_.starts_with("<?")) {
				skipTo("?>");
			} else if (left_.starts_with("<![CDATA[")) {
				size_t end = left_.find("]]>");
				// 9 is the length of "<![CDATA[". What follows is taken without decoding; when the
				// end is missing, the length comes to 0 and skipTo() fails.
				text_ += left_.substr(9, std::max<size_t>(end == left_.npos ? 9 : end, 9) - 9);
				skipTo("]]>");
			} else if (left_.starts_with("<!")) {
				skipTo(">");
			} else {
				break;
			}
		}
		size_t close = left_.find('>');
		if (close == left_.npos)
			fail("a tag without its end");
		std::string_view inside = left_.substr(1, close - 1);
		isEmpty_ = inside.ends_with('/');
		tag_ = inside.substr(0, inside.find_first_of(" \t\r\n", 0));
		// "<true/>" leaves "true/" here, while "<true />" has lost its slash at the space.
		if (isEmpty_ && tag_.ends_with('/'))
			tag_.pop_back();
		left_.remove_prefix(close + 1);
	}
	void skipTo(std::string_view end)
	{
		size_t at = left_.find(end);
		if (at == left_.npos)
			fail("a comment without its end");
		left_.remove_prefix(at + end.size());
	}

	static std::string decoded(std::string_view raw)
	{
		static constexpr std::pair<std::string_view, char> names[] = {
			{"&lt;", '<'}, {"&gt;", '>'}, {"&amp;", '&'}, {"&quot;", '"'}, {"&apos;", '\''}};
		std::string text;
		while (!raw.empty()) {
			// Each name is replaced once and not looked at again, so "&amp;lt;" becomes "&lt;" and
			// not "<".
			auto name = std::find_if(std::begin(names), std::end(names), [&](auto &one) { return raw.starts_with(one.first); });
			text += name == std::end(names) ? raw.front() : name->second;
			raw.remove_prefix(name == std::end(names) ? 1 : name->first.size());
		}
		return text;
	}

	// The value whose tag was read last.
	Value value(int depth)
	{
		if (depth > deepest)
			fail("nested too deeply");
		// A copy, because reading on overwrites tag_, and the end tag is compared with this one.
		std::string tag = tag_;
		if (tag == "true" || tag == "false") {
			if (!isEmpty_)
				expectEnd(tag);
			return tag == "true";
		}
		bool isDictionary = tag == "dict", isArray = tag == "array";
		Value found = isArray ? Value::list() : isDictionary ? Value::table() : Value("");
		if (isEmpty_)
			return found;
		next();
		// For <key>a</key><integer>5</integer>, the first next() stops at </key> with "a" in
		// text_, the second at <integer>. value() reads through </integer>, and the last next()
		// brings another <key> or </dict>.
		while (isDictionary && tag_ == "key") {
			next();
			std::string key = text_;
			next();
			found.set(key, value(depth + 1));
			next();
		}
		while (isArray && !tag_.starts_with('/')) {
			found.push(value(depth + 1));
			next();
		}
		// For a plain value, the next() above has brought its end tag, and text_ holds its
		// content.
		if (tag_ != "/" + tag)
			fail("expected </" + tag + ">, found <" + tag_ + ">");
		if (isDictionary || isArray)
			return found;
		if (tag == "integer")
			return Value(text_).toWhole();
		if (tag == "real")
			return Value(text_).toReal();
		if (tag != "string" && tag != "date" && tag != "data")
			fail("unknown tag <" + tag + ">");
		return text_;
	}

	std::string_view all_, left_;
	std::string text_, tag_;
	bool isEmpty_ = false;
};

} // namespace

Json::Decoded readPropertyList(std::string_view text)
{
	Reader reader(text);
	try {
		return {reader.list(), {}};
	} catch (const std::string &problem) {
		// The reader lives outside the try block, so it still knows how far it got.
		return {{}, "line " + std::to_string(reader.line()) + ": " + problem};
	}
}

} // namespace engine
