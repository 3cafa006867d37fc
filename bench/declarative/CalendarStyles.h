#pragma once

// Opening and scrolling the styles of a calendar.
void calendarStyles();
