/*
 * Makes texts that look like another language by putting one of its sample words, of about the
 * right length, in place of each English word. The constructor loads the words and must succeed
 * before anything else can work; write translates the whole English table into a file, and install
 * adds the setting that selects the language. Both translate methods end in the one for plain
 * text, which picks its words through wordFor.
 */
#include "app/play/SampleTexts.h"

#include "app/common/ConfigManager.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/Table.h"
#include "engine/text/TextLayout.h"

#include <sstream>
#include <stdexcept>

namespace game {

// The other members are computed from language_, which works because it is declared first. longer_
// stretches the wanted length: for "de" an English word of 10 letters looks for one of 13, for
// "zh_cn" for one of 4.
SampleTexts::SampleTexts(const std::string &language)
	: language_(ConfigManager::toLowerCN(language)), hasSpaces_(language_ != "th" && language_ != "zh_cn"),
	  longer_(language_ == "de"      ? 1.3
			  : language_ == "zh_cn" ? 0.4
									 : 1)
{
	std::istringstream words(readTable("samples/words")[language_].toText());
	for (std::string word; words >> word;)
		words_.push_back(word);
	// wordFor relies on this: with an empty list its last index would wrap around.
	if (words_.empty())
		throw std::runtime_error("no sample words of the language " + language);
	// Counts characters and not bytes, which would make words outside the Latin letters seem too
	// long. Both lists share their index.
	for (const std::string &word : words_)
		lengths_.push_back(double(toCharacters(word).size()));
}

// Some texts are names of pictures that show words.
static bool isName(std::string_view text)
{
	return text.find('_') != text.npos && text.find(' ') == text.npos;
}

// Texts may be one file or a folder of them; either is enough for a language to need no samples.
bool SampleTexts::isNeeded(const std::string &language)
{
	std::string name = "texts/" + ConfigManager::toLowerCN(language);
	return !language.empty() && !files().isFileExist(name + ".json") && !files().isDirectoryExist(name);
}

std::vector<std::string> SampleTexts::languages()
{
	std::vector<std::string> all;
	for (auto [language, words] : readTable("samples/words").entries())
		if (isNeeded(language.toText()))
			all.push_back(ConfigManager::toUpperCN(language.text()));
	return all;
}

void SampleTexts::write(const std::string &folder) const
{
	Value texts = Value::table();
	for (auto [id, text] : readTable("texts/en").entries())
		texts.set(id.toText(), isName(text.text()) ? std::string(text.text()) : translate(text.text()));
	files().write(folder + "texts/" + language_ + ".json", Json::encode(texts));
}

void SampleTexts::install() const
{
	std::string folder = files().writablePath() + "updatePackage/res/";
	write(folder);
	files().write(folder + "tables/client/setting_language.json",
				  R"({"1": {"id": 1, "language": ")" + ConfigManager::toUpperCN(language_) + "\"}}");
}

// The same word always has the same one, of about its length.
std::string SampleTexts::wordFor(std::string_view english) const
{
	auto length = static_cast<double>(english.size()) * longer_;
	size_t best = 0;
	double nearest = 1e9;
	for (size_t i = 0; i < words_.size(); i++)
		if (double away = std::abs(lengths_[i] - length); away < nearest) {
			nearest = away;
			best = i;
		}
	// Goes up to two places on, so that English words of one length do not all become the same
	// word. The next line holds it inside the list: of 5 words, best 4 and 2 more would be 6, and
	// becomes 4.
	size_t choice = best + std::hash<std::string_view>()(english) % 3;
	return words_[std::min(choice, words_.size() - 1)];
}

// Marks for arguments, markup, numbers and signs stay.
std::string SampleTexts::translate(std::string_view english) const
{
	std::string result;
	for (size_t at = 0; at < english.size();) {
		char c = english[at];
		size_t end = at + 1;
		bool isArgument = english.substr(at, 2) == "%{";
		if (isArgument || c == '<') {
			char last = isArgument ? '}' : '>';
			// Without a closing sign only this one character is copied, and the text behind it is
			// handled as usual.
			if (size_t close = english.find(last, at); close != english.npos)
				end = close + 1;
			result += english.substr(at, end - at);
		} else if (std::isalpha(static_cast<unsigned char>(c))) {
			// An apostrophe inside belongs to the word, so "don't" is replaced as one.
			while (end < english.size() && (std::isalpha(static_cast<unsigned char>(english[end])) || english[end] == '\''))
				end++;
			// Only here do words change, so "%{name} wins" keeps its mark and gets a new second
			// word.
			result += wordFor(english.substr(at, end - at));
		} else if (c != ' ' || hasSpaces_ || at % 3 == 0) {
			// In languages without spaces a space survives only where its byte position divides by
			// 3: the one in "the big" at 3 stays, the one in "a big" at 1 goes.
			result += c;
		}
		at = end;
	}
	return result;
}

Value SampleTexts::translate(const Value &sample) const
{
	// A text without a space may be a name or a key, so it stays as it is; lists and tables are
	// gone through to the bottom.
	if (sample.isText())
		return sample.text().find(' ') == std::string_view::npos ? sample : Value(translate(sample.text()));
	if (!sample.isTable() && !sample.isList())
		return sample;
	Value result = sample.isList() ? Value::list() : Value::table();
	for (auto [key, value] : sample.entries())
		result.set(key, translate(value));
	return result;
}

} // namespace game
