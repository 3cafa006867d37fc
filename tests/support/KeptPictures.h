#pragma once

class QImage;

// Writes a picture to build/pictures, for people to look at, and returns it.
QImage keep(const char* name, QImage picture);
