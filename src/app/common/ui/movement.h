#pragma once

// Some people feel ill when a picture shakes, sways or comes nearer. Whoever asks for calm sees places fade into one another and
// nothing else. The choice is kept on this device; a change is told by MESSAGE_GUIDE_BRIEF_MODLE.
namespace game {

bool isMovementCalm();
void setMovementCalm(bool calm);

} // namespace game
