#pragma once

// A letter is typed into a text of a hundred on the canvas.
void typeIntoALongText();
