#pragma once

#include "app/common/TextMap.h"
#include "engine/base/Value.h"

#include <array>
#include <functional>

namespace game {

// The configuration tables, read by name when first asked for, and the language.
//
// A table lies in res/tables/client, server or custom: one file, or a folder with a file a feature.
// Rows are the caller's own copies; with raw they are the stored ones, which nobody may change. Texts
// lie in res/texts/ by language. What makes no sense (no such table, an id that is no number) throws.
class ConfigManager {
public:
	ConfigManager();
	~ConfigManager();

	const Value &getTable(std::string_view table, std::string_view kind); // shared, not copied
	const Value &getServerTable(std::string_view table) { return getTable(table, "server"); }
	const Value &getClientTable(std::string_view table) { return getTable(table, "client"); }
	const Value &getCustomTable(std::string_view table) { return getTable(table, "custom"); }
	void loadTable(std::string_view table, std::string_view kind, bool reload = false);

	// A row, or nothing. An id that is nothing or "" means row 0.
	Value getConfig(std::string_view table, std::string_view kind, const Value &id, bool raw = false);
	Value getServerConfig(std::string_view table, const Value &id, bool raw = false)
	{
		return getConfig(table, "server", id, raw);
	}
	Value getClientConfig(std::string_view table, const Value &id, bool raw = false)
	{
		return getConfig(table, "client", id, raw);
	}
	Value getCustomConfig(std::string_view table, const Value &id, bool raw = false)
	{
		return getConfig(table, "custom", id, raw);
	}

	// The first row whose column has that value. 5 and "5" are two values.
	Value getConfigByKey(std::string_view table, std::string_view kind, std::string_view column, const Value &value,
						 bool raw = false);
	Value getServerConfigByKey(std::string_view table, std::string_view column, const Value &value, bool raw = false)
	{
		return getConfigByKey(table, "server", column, value, raw);
	}
	Value getClientConfigByKey(std::string_view table, std::string_view column, const Value &value, bool raw = false)
	{
		return getConfigByKey(table, "client", column, value, raw);
	}
	Value getCustomConfigByKey(std::string_view table, std::string_view column, const Value &value, bool raw = false)
	{
		return getConfigByKey(table, "custom", column, value, raw);
	}
	static Value deepCopy(const Value &table) { return table.clone(); }
	static std::string getConfigPath(std::string_view kind); // "" for other kinds
	void unloadAll();

	// Languages: "en", "zh-CN"... The choice is kept in the settings; without one, the device's counts.
	const std::string &getLanguage() const { return language_; }
	std::string getLanguageToUpper() const { return toUpperCN(language_); }
	void setLanguage(std::string_view wanted = {}, bool reload = false, bool dontInitIM = false); // and tells everybody
	void setLanguagePre(std::string_view wanted = {}); // at the very start, when nobody is there to be told
	void loadLocalization(std::string_view language, bool reload = false);
	std::string getDeviceLanguage() const;
	std::string getSupportLanguage(std::string_view language);
	static std::string toUpperCN(std::string_view language); // zh_cn to zh-CN
	static std::string toLowerCN(std::string_view language);

	std::function<std::string()> deviceLanguage;                                      // the device's answer; "en" without it
	std::function<void(const std::string &language, bool dontInitIM)> languageChosen; // tells the login, SDK and crash reporter

private:
	struct Column {
		std::unordered_map<Value, Value> rows; // by their value in this column
		bool isComplete = true;                // every row has such a value
	};
	struct Table {
		std::string name;
		Value rows;
		TextMap<Column> columns; // made when first asked for
	};
	Table &find(std::string_view table, std::string_view kind);
	std::string choose(std::string_view wanted);

	TextMap<std::unique_ptr<Table>> tables_;
	std::array<Table *, 64> recent_{}; // the tables used last, by the address of the name in the call
	std::string language_ = "en";
};

extern ConfigManager *gConfig;

} // namespace game
