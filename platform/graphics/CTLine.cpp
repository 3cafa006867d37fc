/*
 * Lays out the whole text as one paragraph and keeps its runs.
 */
#include "platform/graphics/CTLine.h"

#include "platform/graphics/Paragraph.h"

CTLine::CTLine(const NSAttributedString& text)
    : runs_(Paragraph(text, {0, text.length()}).runs({0, text.length()})) {}
