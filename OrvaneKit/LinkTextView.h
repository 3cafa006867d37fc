#pragma once

#include "platform/ui/UITextView.h"

// A text to be read, with words that lead somewhere. It never shows a selection.
class LinkTextView final : public UITextView, public UITextViewDelegate {
public:
    explicit LinkTextView(const CGRect& frame = {});

    // Each word becomes a link where it first stands.
    void addLinks(const std::map<QString, QString>& addressesByWord);

private:
    void textViewDidChangeSelection(UITextView&) override;
};
