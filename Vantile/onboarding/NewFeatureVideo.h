#pragma once

#include "Vantile/onboarding/MovieViewController.h"

// Shows what is new: the film of a tutorial, and what it is good for.
class NewFeatureVideo final : public MovieViewController {
public:
    struct Feature {
        // Of the tutorial.
        QString tutorial;
        QString title, subtitle;
    };
    explicit NewFeatureVideo(const Feature& feature)
        : feature(feature) {}

protected:
    void viewDidLoad() override;

private:
    void addFilm(UIView& screen);
    void close();

    const Feature feature;
};
