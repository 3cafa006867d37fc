#pragma once

#include <map>
#include <vector>

// Places small rectangles in a large one, in shelves from the top down, and takes them out again.
class ShelfPackContext {
public:
    // A side that is not positive becomes 64.
    ShelfPackContext(int width, int height);

    struct Item {
        int itemId = -1;
        int x = 0, y = 0, width = 0, height = 0;

        explicit operator bool() const { return itemId >= 0; }
    };
    // Each attempt uses up a number, also one that finds no room.
    Item add(int width, int height);
    void remove(int itemId);
    bool isEmpty() const { return items.empty(); }

private:
    // A free piece of a shelf, from its left end.
    struct Gap {
        int x, width;
    };
    struct Shelf {
        int y, height;
        std::vector<Gap> gaps;
    };
    Shelf* bestShelf(int width, int height);

    const int width, height;
    int nextItemId = 0;
    std::vector<Shelf> shelves;
    std::map<int, Item> items;
};
