#pragma once

#include <QString>

// A person's projects with photos and films as phones and cameras make them, in the program's folder below `home`, and
// their pictures and videos beside.
void makeProjects(const QString& home);
