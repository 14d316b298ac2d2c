/*
 * Wraps ImGui calls that debug windows repeat: help marks, inputs that write into a Value or a
 * string, lists to choose from and a tree of a Value. The caller keeps the choice and acts on what
 * a call returns in that frame; -1 or false means that nothing happened. The one thing kept here
 * between frames is the filter typed into an open list.
 */
#include "app/game/developer/workshop/debugWidgets.h"

#include "engine/base/FuzzyMatch.h"

#include <algorithm>
#include <cstring>

namespace game::developer::widgets {

void helpMarker(const std::string &text)
{
	ImGui::TextDisabled("(?)");
	if (!ImGui::IsItemHovered())
		return;
	ImGui::BeginTooltip();
	ImGui::TextUnformatted(text.c_str());
	ImGui::EndTooltip();
}

bool coloredButton(const char *title, ImVec4 color, ImVec4 hovered, ImVec4 pressed)
{
	ImGui::PushStyleColor(ImGuiCol_Button, color);
	ImGui::PushStyleColor(ImGuiCol_ButtonHovered, hovered);
	ImGui::PushStyleColor(ImGuiCol_ButtonActive, pressed);
	bool isPressed = ImGui::Button(title);
	// As many as were pushed, or the colours would spill over to the widgets that follow.
	ImGui::PopStyleColor(3);
	return isPressed;
}

bool inputWhole(const char *id, const Value &record, const Value &key)
{
	int number = record[key].toInt();
	ImGui::SetNextItemWidth(-1);
	// The step of 0 leaves out the plus and minus buttons.
	if (!ImGui::InputInt(id, &number, 0))
		return false;
	Value(record).set(key, number); // shared
	return true;
}

bool inputText(const char *id, std::string &text)
{
	// The last byte stays zero, since strncpy doesn't end a text that fills its room. Up to 255
	// bytes can be edited; of a longer text the rest is gone once something is typed.
	char typed[256] = {};
	std::strncpy(typed, text.c_str(), sizeof typed - 1);
	if (!ImGui::InputText(id, typed, sizeof typed))
		return false;
	text = typed;
	return true;
}

int choose(const char *id, const std::vector<std::string> &names, int chosen)
{
	int next = -1;
	const char *shown = chosen >= 0 && size_t(chosen) < names.size() ? names[size_t(chosen)].c_str() : "";
	if (!ImGui::BeginCombo(id, shown))
		return next;
	// The place after ## isn't shown but keeps equal names apart for ImGui. Picking the present
	// choice again still returns -1.
	for (int i = 0; i < int(names.size()); i++)
		if (ImGui::Selectable((names[size_t(i)] + "##" + std::to_string(i)).c_str(), i == chosen) && i != chosen)
			next = i;
	ImGui::EndCombo();
	return next;
}

int chooseFiltered(const char *id, const std::vector<std::string> &names, int chosen)
{
	static std::string pattern; // one list is open at a time
	int next = -1;
	const char *shown = chosen >= 0 && size_t(chosen) < names.size() ? names[size_t(chosen)].c_str() : "";
	if (!ImGui::BeginCombo(id, shown))
		return next;
	// Just in the frame in which the list opens: later it would wipe what is being typed.
	if (ImGui::IsWindowAppearing()) {
		pattern.clear();
		ImGui::SetKeyboardFocusHere();
	}
	ImGui::SetNextItemWidth(-1);
	inputText("##filter", pattern);
	// These are places in names, not in the shortened list, so the result fits the caller's
	// vector.
	for (int i : filtered(names, pattern))
		if (ImGui::Selectable((names[size_t(i)] + "##" + std::to_string(i)).c_str(), i == chosen)) {
			next = i != chosen ? i : -1;
			ImGui::CloseCurrentPopup();
		}
	ImGui::EndCombo();
	return next;
}

std::vector<int> filtered(const std::vector<std::string> &names, const std::string &pattern)
{
	std::vector<std::pair<int, int>> fitting; // score, place
	// An empty pattern gives each name a score of 0, so all of them stay.
	for (int i = 0; i < int(names.size()); i++)
		if (auto score = pattern.empty() ? std::optional(0) : engine::fuzzyMatch(pattern, names[size_t(i)]))
			fitting.emplace_back(*score, i);
	// Stable, so that equal scores keep the order of names: scores 5, 9, 5 give the places 1, 0,
	// 2.
	std::stable_sort(fitting.begin(), fitting.end(), [](auto &a, auto &b) { return a.first > b.first; });
	std::vector<int> places;
	for (auto [score, place] : fitting)
		places.push_back(place);
	return places;
}

void valueTree(const std::string &label, const Value &value)
{
	if (!value.isTable() && !value.isList()) {
		ImGui::BulletText("%s: %s", label.c_str(), value.isBool() ? (value ? "true" : "false") : value.toText().c_str());
		return;
	}
	// ImGui takes the node's identity from what follows ###, so it stays open when the size in its
	// title changes.
	if (!ImGui::TreeNode((label + " (" + std::to_string(value.size()) + ")###" + label).c_str()))
		return;
	for (auto [key, entry] : value.entries())
		valueTree(key.toText(), entry);
	ImGui::TreePop();
}

} // namespace game::developer::widgets
