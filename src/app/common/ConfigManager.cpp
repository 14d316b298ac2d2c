#include "app/common/ConfigManager.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "engine/files/Table.h"
#include "engine/files/localSettingRead.h"
#include "engine/node/Director.h"
#include "engine/text/Fonts.h"

#include <stdexcept>

namespace game {

ConfigManager *gConfig = nullptr;

namespace {

constexpr const char *languageKey = "ConfigManager::LanguageCache-string";

// Languages whose texts are not called as they are.
std::string suffixOf(std::string_view language)
{
	static constexpr std::string_view own[] = {"ar", "en", "de", "fr", "es", "ru", "it", "tr", "ko",
											   "ja", "th", "id", "pl", "ro", "nl", "vi", "sv"};
	if (language == "zh-CN" || language == "zh-TW")
		return "zh_cn";
	return std::find(std::begin(own), std::end(own), language) == std::end(own) ? "en" : std::string(language);
}

std::string sourceOf(std::string_view table, std::string_view kind)
{
	if (kind == "client" && table.starts_with("local_"))
		return "texts/" + std::string(table.substr(6));
	std::string folder = ConfigManager::getConfigPath(kind);
	if (folder.empty())
		throw std::runtime_error("no kind of table: " + std::string(kind));
	return folder.append(table);
}

} // namespace

ConfigManager::ConfigManager() = default;
ConfigManager::~ConfigManager() = default;

std::string ConfigManager::getConfigPath(std::string_view kind)
{
	return kind == "client" || kind == "server" || kind == "custom" ? "tables/" + std::string(kind) + "/" : std::string();
}

ConfigManager::Table &ConfigManager::find(std::string_view name, std::string_view kind)
{
	Table *&recent = recent_[reinterpret_cast<uintptr_t>(name.data()) / 8 % recent_.size()];
	if (recent && recent->name == name)
		return *recent;
	auto found = tables_.find(name);
	if (found == tables_.end()) {
		loadTable(name, kind);
		found = tables_.find(name);
	}
	recent = found->second.get();
	return *recent;
}

void ConfigManager::loadTable(std::string_view name, std::string_view kind, bool reload)
{
	auto found = tables_.find(name);
	if (found != tables_.end() && !reload)
		return;
	if (reload)
		TablesAhead::forget();
	auto table = std::make_unique<Table>();
	table->name = name;
	table->rows = readTable(sourceOf(name, kind));
	recent_.fill(nullptr);
	tables_.insert_or_assign(std::string(name), std::move(table));
}

void ConfigManager::unloadAll()
{
	TablesAhead::forget();
	recent_.fill(nullptr);
	tables_.clear();
}

const Value &ConfigManager::getTable(std::string_view table, std::string_view kind)
{
	return find(table, kind).rows;
}

Value ConfigManager::getConfig(std::string_view name, std::string_view kind, const Value &id, bool raw)
{
	const Table &table = find(name, kind);
	if (id.isWhole()) {
		const Value &row = table.rows[id];
		return raw ? row : row.clone();
	}
	bool isNumber = id.isNumber() || id.toReal(1) == id.toReal(2); // a text that reads as one gives it, whatever the fallback
	if (!id.isNothing() && !(id.isText() && id.text().empty()) && !isNumber)
		throw std::runtime_error("ConfigManager.getConfig -- index must be number or can trans to number. now is " +
								 std::string(id.kindName()) + ", value: [" + id.toText(id.dump()) + "] ");
	const Value &row = table.rows[Value(id.toReal())];
	return raw ? row : row.clone();
}

Value ConfigManager::getConfigByKey(std::string_view name, std::string_view kind, std::string_view column, const Value &value,
									bool raw)
{
	Table &table = find(name, kind);
	auto place = table.columns.find(column);
	if (place == table.columns.end()) {
		Column made;
		for (auto [id, row] : table.rows.entries()) {
			const Value &key = row[column];
			if (key.isNothing()) {
				made.isComplete = false;
				break;
			}
			made.rows.emplace(key, row); // the first one stays
		}
		place = table.columns.emplace(std::string(column), std::move(made)).first;
	}
	auto &[rows, isComplete] = place->second;
	if (auto found = rows.find(value); found != rows.end())
		return raw ? found->second : found->second.clone();
	if (!isComplete)
		throw std::runtime_error("ConfigManager.getConfigByKey -- [" + std::string(name) + "] not has column name [" +
								 std::string(column) + "]");
	return {};
}

// ---- language

std::string ConfigManager::toUpperCN(std::string_view language)
{
	return language == "zh_cn" ? "zh-CN" : language == "zh_tw" ? "zh-TW" : std::string(language);
}

std::string ConfigManager::toLowerCN(std::string_view language)
{
	return language == "zh-CN" ? "zh_cn" : language == "zh-TW" ? "zh_tw" : std::string(language);
}

std::string ConfigManager::getDeviceLanguage() const
{
	std::string language = deviceLanguage ? deviceLanguage() : "en";
	return language == "in" ? "id" : language;
}

std::string ConfigManager::getSupportLanguage(std::string_view language)
{
	return getClientConfigByKey("setting_language", "language", toUpperCN(language), true) ? std::string(language) : "en";
}

std::string ConfigManager::choose(std::string_view wanted)
{
	std::string kept = localSettings().getItem(languageKey).toText();
	language_ = getSupportLanguage(!wanted.empty() ? std::string(wanted) : !kept.empty() ? kept : getDeviceLanguage());
	localSettings().setItem(languageKey, language_);
	return language_;
}

void ConfigManager::setLanguage(std::string_view wanted, bool reload, bool dontInitIM)
{
	std::string language = choose(wanted);
	loadLocalization(language, reload);
	if (languageChosen)
		languageChosen(language, dontInitIM);
	send("MESSAGE_LOCALIZATION_CHANGED");
}

void ConfigManager::setLanguagePre(std::string_view wanted)
{
	loadLocalization(choose(wanted));
}

// Whatever nobody has translated yet is shown in English.
static Value translated(const Value &english, const Value &texts)
{
	Value whole = english.clone();
	for (auto [id, text] : texts.entries())
		whole.set(id, text);
	return whole;
}

void ConfigManager::loadLocalization(std::string_view language, bool reload)
{
	std::string table = "local_" + suffixOf(language);
	if (reload)
		loadTable(table, "client", true);
	const Value &english = getClientTable("local_en");
	gTexts->setOriginalData(table == "local_en" ? english : translated(english, getClientTable(table)));
	if (hasDirector())
		fonts().setLanguage(toUpperCN(language));
}

} // namespace game
