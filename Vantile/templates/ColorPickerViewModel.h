/*
 * Declares a list of templates that each search by colour fills anew; the paging comes from
 * TemplatePages.
 */
#pragma once

#include "Vantile/templates/TemplatesList.h"

class UIColor;

// The templates of a colour.
class ColorPickerViewModel final : public TemplatePages {
public:
    explicit ColorPickerViewModel(Ref<TemplatesNetworkManager> networkManager = TemplatesNetworkManager::shared());

    Task<> search(UIColor color);

private:
    const Ref<TemplatesNetworkManager> networkManager;
};
