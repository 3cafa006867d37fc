#pragma once

#include "platform/foundation/URLError.h"
#include "platform/foundation/URLRequest.h"
#include "platform/foundation/URLTransport.h"

#include <memory>
#include <vector>

// Stands in for the network where a real server cannot: for https addresses, and when the test decides who answers
// first.
//
//     FakeTransport network;
//     const auto session = make<URLSession>(network.transport());
//     … network.exchanges.at(0)->answer(200, "{}");
class FakeTransport {
public:
    struct Exchange {
        URLRequest request;
        Ref<URLReceiver> receiver;
        bool isStopped = false;

        void answer(int status, const QByteArray& body = {}, const HTTPHeaders& headers = {});
        void fail(URLError::Code code);
    };

    URLTransport transport();

    // In the order of sending.
    std::vector<std::shared_ptr<Exchange>> exchanges;
};
