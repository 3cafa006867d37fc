#pragma once

// Photos in the editor: colour adjustments, previews, blurs.
void measureFilters();
