#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/TextLayout.h"

// A text that changes while others look at it.
class NSTextStorage : public Object {
public:
    NSTextStorage() = default;
    explicit NSTextStorage(const NSAttributedString& text)
        : text(text) {}

    NSAttributedString text;
};

// The room for a text. No edge keeps the letters away.
class NSTextContainer : public Object {
public:
    explicit NSTextContainer(CGSize size)
        : size(size) {}

    CGSize size;
};

// Keeps the lines of a storage in a container: asked after a change of either, it lays the text out anew. For one
// thread at a time.
class NSLayoutManager : public Object {
public:
    NSLayoutManager(const Ref<NSTextStorage>& storage, const Ref<NSTextContainer>& container);

    const Ref<NSTextStorage>& textStorage() const { return storage; }
    const Ref<NSTextContainer>& textContainer() const { return container; }

    const TextLayout& layout() const;
    CGRect usedRect() const { return layout().usedRect(); }
    std::span<const TextLine> lineFragments() const { return layout().lines(); }
    void drawGlyphs(CGContext& context, CGPoint at) const { layout().draw(context, at); }

private:
    const Ref<NSTextStorage> storage;
    const Ref<NSTextContainer> container;
    mutable CGSize laidOutSize;
    mutable std::optional<TextLayout> current;
};
