#pragma once

#include "Vantile/backend/APIClient.h"

#include <gtest/gtest.h>

// What one call of the console is expected to send. `send` returns its result as JSON.
struct AdminCall {
    enum class Reply { data, anyData, any };

    const char* path;
    std::function<JSONValue(const APIClient&)> send;
    const char* body;
    Reply needs = Reply::data;
};

// Makes each call once, with a reply from the sample data. It must bring the expected request and nothing else to the
// server, keep every member of the reply, and know a reply without data for what it is.
void check(const std::vector<AdminCall>& calls);

// Runs the main loop until the result is there.
JSONValue finished(Task<JSONValue> task);

// A result that does not come back the same from its own JSON is no result.
template <class Result>
Task<JSONValue> asJSON(Task<Result> task) {
    const Result result = co_await std::move(task);
    const JSONValue json = Coder::write(result, Coder::Dates::iso8601);
    EXPECT_TRUE(Coder::read<Result>(json, Coder::Dates::iso8601) == result);
    co_return json;
}

template <class Result>
JSONValue written(Task<Result> task) {
    return finished(asJSON(std::move(task)));
}
template <class Data>
JSONValue written(Task<DataAndMeta<Data>> task) {
    return finished(asJSON(dataOf(std::move(task))));
}
JSONValue written(Task<> task);
