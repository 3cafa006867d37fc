#pragma once

#include <QString>

#include <memory>

struct Date;

class TimeZone {
public:
    // "Europe/Berlin"; what nobody knows is UTC.
    explicit TimeZone(const QString& identifier);

    static TimeZone current();

    const QString& identifier() const { return name; }
    int secondsFromGMT(Date date) const;

    // The instant at which clocks in this zone show that time. Of two, the earlier; a time that clocks skip moves on
    // with them.
    Date dateAtLocalTime(double secondsSince1970) const;

    bool operator==(const TimeZone& other) const { return name == other.name; }

private:
    struct Rules;
    QString name;
    std::shared_ptr<const Rules> rules;
};
