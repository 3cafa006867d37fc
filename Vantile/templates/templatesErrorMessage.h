#pragma once

#include <QString>

class Error;

// What a person reads when templates, or one of them, did not come: what happened, and what helps.
QString templatesErrorMessage(const Error& error);
