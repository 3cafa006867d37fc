#pragma once

#include <QProcess>

// The templates that come with the program, for whom no other catalogue is set up. They are served by vantile-backend,
// which lies beside the program and ends with it; so whatever shows templates asks for them as it would ask any other
// catalogue.
class OwnCatalogue {
public:
    // Starts the server of this folder, unless the settings name a catalogue.
    explicit OwnCatalogue(const QString& folder);
    ~OwnCatalogue();

    // Takes over the settings that lead to it, before anything reads them. A server that does not come up leaves the
    // program without templates.
    void use();

private:
    QProcess server;
};
