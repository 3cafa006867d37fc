#pragma once

#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

class EditorPreviewModel;
class SubtitleStyleInfo;
class SubtitleStyleManager;

// The styles of subtitles, each as it looks. A tap gives one to the element.
struct SubtitlesStyleView {
    Ref<SubtitleStyleManager> manager;
    Ref<EditorPreviewModel> model;
    ScrollProxy scroll;

    View body() const;
};

// A style in the list. The one that the element has tells more about itself.
struct SubtitleStyleRow {
    Ref<SubtitleStyleInfo> style;
    Ref<EditorPreviewModel> model;
    bool showColors;

    struct State : ObservableObject {
        Published<bool> isActive = false; // its colours are being changed
    };

    View body(const Ref<State>& s) const;
};

// What is changed about the look is a step of undo: the element wears the style.
struct EditSubtitleStyleView {
    Ref<SubtitleStyleInfo> style;
    Ref<EditorPreviewModel> model;

    struct State : ObservableObject {
        Published<bool> isRenamed = false;
    };

    View body(const Ref<State>& s) const;
};

// One step of undo.
void applyStyle(const Ref<SubtitleStyleInfo>& style, const Ref<EditorPreviewModel>& model);
// Keeps how the element looks now as a new style.
void saveCurrentStyle(SubtitleStyleManager& manager, const Ref<EditorPreviewModel>& model);
