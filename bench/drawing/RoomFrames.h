#pragma once

// Things in a room while the eye moves: all of them look different in every picture.
void measureRoom();
