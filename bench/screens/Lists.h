#pragma once

// What lists cost while they scroll, and a window while nobody touches it.
void measureLists();
void measureIdleWindow();
// The clips of a long film.
void measureCards();
// The pages of the first run.
void measureFirstRun();
