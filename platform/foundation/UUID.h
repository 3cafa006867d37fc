#pragma once

class QString;

// A new identifier that no other has: 36 characters, upper case.
QString uuidString();
