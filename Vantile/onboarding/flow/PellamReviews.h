#pragma once

#include <QString>

#include <vector>

class Coder;

// What people say, in the person's language. The resource `reviews.json` has it and tells which of it are only samples.
struct PellamReviews {
    struct Item {
        QString name;
        QString text;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    QString rating;
    std::vector<Item> items;

    // A language without reviews of its own gets the English ones.
    static PellamReviews current();
};
