#pragma once

#include "Vantile/document/CanvasType.h"
#include "tools/resources/templates/TemplatePage.h"

#include <vector>

// One occasion, ready to be posted. By what it is found stands in tools/backend/make/templates.mjs.
struct Template {
    const char* id;
    CanvasType shape;
    void (*draw)(TemplatePage& page);
};

std::vector<Template> cafes();
std::vector<Template> quietDays();
std::vector<Template> invitations();
std::vector<Template> journeys();
std::vector<Template> shops();
std::vector<Template> music();
std::vector<Template> memories();
std::vector<Template> questions();
std::vector<Template> films();
std::vector<Template> screens();
std::vector<Template> allTemplates();

// The words of the designs.
using enum Letters::Side;
using enum TemplatePage::Toward;
constexpr auto tall = CanvasType::canvas9x16, square = CanvasType::canvas1x1, wide = CanvasType::canvas16x9,
               card = CanvasType::canvas3x4, poster = CanvasType::canvas2x3;
