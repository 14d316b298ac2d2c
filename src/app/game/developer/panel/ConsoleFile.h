#pragma once

namespace game::developer::consoleFile {

// What the console tells also goes to "logs/console.log" in the writable folder, until the program ends.
void open(bool isNew = false); // isNew: without what an earlier run has left there
void show(bool isShown);       // the console itself can be silenced; the file goes on

} // namespace game::developer::consoleFile
