#pragma once

// The editor, which opened the tool.
class SubtitlesToolbarDelegate {
public:
    virtual void subtitlesToolbarDidSelectTrim() = 0;
    virtual void subtitlesToolbarDidFinish() = 0;
    // Whether its own button is what a person does next.
    virtual void subtitlesToolbarDidOfferStep(bool offersStep) = 0;

protected:
    ~SubtitlesToolbarDelegate() = default;
};
