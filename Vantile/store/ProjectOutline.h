#pragma once

class Project;
class QUrl;

// What lists show of a project, known without making its pages.
struct ProjectOutline {
    int pageCount = 1;
    // Width / height of the first page.
    double aspectRatio = 9.0 / 16;
    // The same for ordering projects by shape: pages of a size of their own count as the photo or film in them.
    double originalRatio = 9.0 / 16;
    // Behind the first page runs a film.
    bool showsFilm = false;

    bool operator==(const ProjectOutline&) const = default;
};

// Any thread. Throws when the pages cannot be read.
ProjectOutline readProjectOutline(const QUrl& projectFolder);

// Of a project whose pages have been made, as they are now.
ProjectOutline outlineOf(Project& project);
