#pragma once

#include <QString>

#include <optional>

// The text, if it names one file or folder and nothing else: not empty, ".", "..", and without "/" and NUL. Every name
// from a project, a catalogue, an archive or a server passes here before it becomes part of a path.
std::optional<QString> plainFileName(const QString& text);
