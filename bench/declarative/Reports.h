#pragma once

// Ranked lists of the statistics, short and long.
void reports();
