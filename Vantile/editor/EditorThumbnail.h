#pragma once

#include "platform/foundation/Task.h"

class EditorView;
class Project;

// What lists show of the project that is open.
class EditorThumbnail final {
public:
    EditorThumbnail(const Ref<Project>& project, const Ref<EditorView>& canvas)
        : project(project)
        , canvas(canvas) {}

    Task<> write();
    // Call when the picture is out of date. If the program ends before there is another one, lists make it.
    void forget();

private:
    const Ref<Project> project;
    const Ref<EditorView> canvas;
    bool isForgotten = false;
};
