#pragma once

#include "platform/ui/UIViewController.h"

class CityTable;
class ColorShelf;

// A table with all that can be done to its rows.
class TablePage final : public UIViewController {
public:
    TablePage();

protected:
    void viewDidLoad() override;

private:
    void showButtons();
    Ref<CityTable> table;
};

// A collection view whose items move, by hand and by themselves.
class CollectionPage final : public UIViewController {
public:
    CollectionPage();

protected:
    void viewDidLoad() override;

private:
    Ref<ColorShelf> shelf;
};
