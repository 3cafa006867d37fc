#pragma once

#include "tools/backend/HttpServer.h"

class Records;

// The calls of the older templates screens, below "/api/". Their records are the same, without an envelope around them.
HttpReply answerOlderAPI(const HttpRequest& request, Records& records);
