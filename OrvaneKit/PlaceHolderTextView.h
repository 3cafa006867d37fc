#pragma once

#include "platform/ui/UITextView.h"

class PlaceHolderTextViewDelegate {
public:
    virtual void placeHolderTextViewDidChange(const QString& /*text*/) {}
    virtual void placeHolderTextViewDidBeginEditing(const QString& /*text*/) {}

protected:
    ~PlaceHolderTextViewDelegate() = default;
};

// A letter to be written: shows faintly what belongs here, and begins with a greeting.
class PlaceHolderTextView final : public UITextView, public UITextViewDelegate {
public:
    explicit PlaceHolderTextView(const CGRect& frame = {});

    Weak<PlaceHolderTextViewDelegate> notesTextViewDelegate;

    const QString& placeholder() const { return hint; }
    void setPlaceholder(const QString& text);
    void setText(const QString& text) override;

private:
    void textViewDidBeginEditing(UITextView&) override;
    void textViewDidEndEditing(UITextView&) override;
    void textViewDidChange(UITextView&) override;

    QString hint;
};
