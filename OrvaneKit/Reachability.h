#pragma once

// How the computer reaches the network at this moment. Any thread.

bool isInternetAvailable();

enum class InternetConnection {
    // By air or by cable.
    wifi,
    // By a modem for mobile networks.
    mobile,
    noconnection
};
InternetConnection connectionType();
