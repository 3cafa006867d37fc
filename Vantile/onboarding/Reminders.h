#pragma once

// A few reminders in the first weeks, for who wants them. They also come while the program is closed: it is started at
// login, looks for what is due, and ends at once.

// Asks the person, once and never again.
void promptForPushPermission();

// As the person has said, here or in the settings.
bool remindersAreOn();
void setRemindersOn(bool areOn);

// What the start at login does.
void showRemindersThatAreDue();
