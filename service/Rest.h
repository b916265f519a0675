#pragma once

namespace peers {

// Returns once every other thread of this process waits for something, and nothing is on its way between its sockets:
// by then all that was sent has been heard and answered. A run that begins its frames so is the same one on a busy
// machine.
void LetOthersRest();

}  // namespace peers
