#pragma once

// A part of the screen that is read as a whole, such as a panel: the Tab key leads through all of it before it goes on.
class ReadTogether {
public:
    virtual bool isReadTogether() const { return true; }

protected:
    ~ReadTogether() = default;
};
