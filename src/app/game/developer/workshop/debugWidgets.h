#pragma once

#include "engine/base/Value.h"

#include <imgui/imgui.h>

#include <string>
#include <vector>

// Pieces of the workshop's debug windows, to be used between ImGui::Begin and ImGui::End.
namespace game::developer::widgets {

void helpMarker(const std::string &text); // a (?) that explains when the mouse rests on it
bool coloredButton(const char *title, ImVec4 color, ImVec4 hovered, ImVec4 pressed);
bool inputWhole(const char *id, const Value &record, const Value &key); // changes the record in place
bool inputText(const char *id, std::string &text);
int choose(const char *id, const std::vector<std::string> &names, int chosen);         // from 0; -1: no other one has been chosen
int chooseFiltered(const char *id, const std::vector<std::string> &names, int chosen); // with a field in which one types a part
std::vector<int> filtered(const std::vector<std::string> &names, const std::string &pattern); // places, what fits best first
void valueTree(const std::string &label, const Value &value);                                 // opens as far as somebody looks

constexpr ImGuiTableFlags tableFlags = ImGuiTableFlags_Resizable | ImGuiTableFlags_Reorderable | ImGuiTableFlags_Hideable |
									   ImGuiTableFlags_RowBg | ImGuiTableFlags_BordersOuter | ImGuiTableFlags_BordersV |
									   ImGuiTableFlags_NoBordersInBody | ImGuiTableFlags_ScrollY | ImGuiTableFlags_ScrollX;

} // namespace game::developer::widgets
