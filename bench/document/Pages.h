#pragma once

// Saving and undoing on a page with a hundred elements.
void measurePages();
