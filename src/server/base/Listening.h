#pragma once

#include <stdexcept>
#include <string>

/// Why a port cannot be had, by `errno`, and what the operator can do about it.
std::runtime_error CannotListen(const char* protocol, const std::string& address, int port);
