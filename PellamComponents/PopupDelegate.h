#pragma once

// Hears that a person has tapped a toast or a banner away.
class PopupDelegate {
public:
    virtual void popupTapped() = 0;

protected:
    ~PopupDelegate() = default;
};
