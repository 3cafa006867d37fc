#pragma once

// Whether a person likes the program. Each version may ask once.
namespace ReviewPrompt {

// At the start: a new version begins anew.
void noteVersion();

// Unless something else is being asked already.
void ask();

} // namespace ReviewPrompt
