#pragma once

#include "engine/node/Node.h"

namespace game::developer {

// The way to the panel: Ctrl+D, and a small button at the left edge over all screens, where the setting
// "System:CheatViewFlag-bool" is on. Guides and stories that
// run end. A client on a phone asks for the access code first.
void enter(Node &scene);

void switchStrip(); // the small strip of tools over all screens comes or goes
void logInAgain();  // one way to the login at a time

} // namespace game::developer
