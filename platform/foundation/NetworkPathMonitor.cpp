/*
 * Works out whether there is a network by listing the interfaces, and looks again whenever a
 * netlink socket reports news from the kernel. The shared monitor starts out satisfied and takes
 * its first look in a posted turn of the main loop. What a look finds goes through update, which
 * combines it with the setting for a local backend and publishes the answer if it has changed.
 */
#include "platform/foundation/NetworkPathMonitor.h"

#include "platform/foundation/MainLoop.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <ifaddrs.h>
#include <linux/netlink.h>
#include <linux/rtnetlink.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/socket.h>

namespace {

// Every interface gives itself a link-local address, whether anybody is at the other end or not.
bool leadsSomewhere(const sockaddr* address) {
    // getifaddrs also lists interfaces that have no address, with a null pointer in its place.
    if (!address) return false;
    if (address->sa_family == AF_INET) return true;
    return address->sa_family == AF_INET6 &&
           !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr);
}

bool hasNetworkNow() {
    ifaddrs* first = nullptr;
    // Who cannot look assumes the best.
    if (getifaddrs(&first) != 0) return true;
    bool isFound = false;
    for (const auto* each = first; each && !isFound; each = each->ifa_next) {
        // The loopback interface runs without any network, so it proves nothing.
        const bool isRunning = (each->ifa_flags & IFF_RUNNING) != 0 && (each->ifa_flags & IFF_LOOPBACK) == 0;
        isFound = isRunning && leadsSomewhere(each->ifa_addr);
    }
    freeifaddrs(first);
    return isFound;
}

// The kernel's news about interfaces and addresses.
int openNews() {
    const int news = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC | SOCK_NONBLOCK, NETLINK_ROUTE);
    sockaddr_nl address{};
    address.nl_family = AF_NETLINK;
    address.nl_groups = RTMGRP_LINK | RTMGRP_IPV4_IFADDR | RTMGRP_IPV6_IFADDR;
    bind(news, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    return news;
}

// Begins in a later turn: the first who asks may do so on any thread.
void followSystem(const Ref<NetworkPathMonitor>& monitor) {
    MainLoop::post([monitor] {
        monitor->update(hasNetworkNow());
        const int news = openNews();
        if (news < 0) return;
        auto* notifier = new QSocketNotifier(news, QSocketNotifier::Read, QCoreApplication::instance());
        QObject::connect(notifier, &QSocketNotifier::activated, notifier, [monitor, news] {
            char message[8192];
            // What the messages say does not matter. They are read until the non-blocking socket
            // has no more, since the notifier would otherwise fire again for the rest, and one
            // fresh look then answers for all of them.
            while (recv(news, message, sizeof message, 0) > 0) {
            }
            monitor->update(hasNetworkNow());
        });
    });
}

} // namespace

NetworkPathMonitor& NetworkPathMonitor::shared() {
    static const auto& only = *[] {
        auto* made = new Ref(make<NetworkPathMonitor>());
        followSystem(*made);
        return made;
    }();
    return *only;
}

Publisher<bool> NetworkPathMonitor::updates(const DispatchQueue& queue) const {
    return answers.publisher().receive(queue);
}

void NetworkPathMonitor::setBackendIsLocal(bool isLocal) {
    isBackendLocal = isLocal;
    // Sends the last known state through update again, so that the new setting takes effect
    // without another look at the interfaces.
    update(hasNetwork);
}

void NetworkPathMonitor::update(bool isThere) {
    hasNetwork = isThere;
    const bool isNowSatisfied = hasNetwork || isBackendLocal;
    // With a local backend, losing the network leaves the answer true, so nothing is published.
    if (satisfied.exchange(isNowSatisfied) != isNowSatisfied) answers = isNowSatisfied;
}
