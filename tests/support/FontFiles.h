#pragma once

#include <QByteArray>

#include <vector>

// One file with several fonts.
QByteArray collection(const std::vector<QByteArray>& fonts);
