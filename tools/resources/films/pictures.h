#pragma once

class QDir;
class QString;

// What the first page of the repository shows: a page in the editor, templates, and a film on the timeline.
void takePictures(const QDir& photos, const QString& target);
