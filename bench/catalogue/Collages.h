#pragma once

// The layouts of collages with four photos of 12 megapixels in them: how quickly they appear, and how they scroll.
void measureCollages();
