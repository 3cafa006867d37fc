#pragma once

class QString;

// "sun@2x.gif" holds 2 pixels a point, "sun.gif" one.
double imageScaleOfFile(const QString& path);
