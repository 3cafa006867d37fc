#pragma once

#include "tools/backend/HttpServer.h"

class Records;

// The service that writes down what is said in a film: whether it would, and what it heard.
HttpReply answerSubtitles(const HttpRequest& request, const Records& records);
