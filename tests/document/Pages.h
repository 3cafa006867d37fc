#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"

using namespace Qt::StringLiterals;

// Elements and groups for tests. Their pictures are drawings and photos without files.
Ref<EditorPreviewModel> makePhoto(const CGRect& frame, const QString& name = u"sun.heic"_s);
Ref<EditorPreviewModel> makeDrawing(const CGRect& frame);
Ref<EditorGroupModel> makeGroup(const QString& title);

// Puts a new group in front of the page, with the elements in it.
Ref<EditorGroupModel> addGroup(EditorModel& page, const QString& title,
                               const std::vector<Ref<EditorPreviewModel>>& models);

// Where two pages differ, as "path: one, other"; empty when they are the same up to the noise of sums.
QString difference(const Value& one, const Value& other, const QString& path = {});
