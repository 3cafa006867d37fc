#pragma once

// What can be felt at a touch: impacts of some strength, how something ended, and the tick of a choice.
enum class VibroStyle { light, medium, heavy, success, warning, error, minimal, soft };

void Vibrate(VibroStyle style);
