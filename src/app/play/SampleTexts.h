#pragma once

#include "engine/base/Value.h"

#include <string>

namespace game {

// Texts for a language that has none yet, with words of that language in place of the English ones: as long, as high
// and from the side that the real texts will be. For looking at screens.
class SampleTexts {
public:
	static bool isNeeded(const std::string &language);
	static std::vector<std::string> languages();       // all of res/samples/words.json that have no texts
	explicit SampleTexts(const std::string &language); // one of res/samples/words.json; throws for others
	void write(const std::string &folder) const;       // the texts alone, in a folder that is searched for files
	void install() const; // where updates lie, before a client starts there: it speaks nothing else then
	std::string translate(std::string_view english) const;
	Value translate(const Value &sample) const; // all texts in it that people read

private:
	std::string wordFor(std::string_view english) const;

	std::string language_;
	std::vector<std::string> words_; // shortest first
	std::vector<double> lengths_;    // theirs
	bool hasSpaces_;
	double longer_; // than English ones
};

} // namespace game
