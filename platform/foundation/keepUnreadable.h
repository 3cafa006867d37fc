#pragma once

class QString;

// For a standard setting that could not be read and will be written: it stays as it is under "…_unreadable".
void keepUnreadable(const QString& key);
