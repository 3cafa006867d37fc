#pragma once

// A person has taken something that they made out of the program, as a file or over the clipboard.
void countShare();
