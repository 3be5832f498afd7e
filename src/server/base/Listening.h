#pragma once

#include <stdexcept>
#include <string>

/// Why a port cannot be had, by `errno`, and what the operator can do about it.
std::runtime_error CannotListen(const char* protocol, const std::string& address, int port);

/// Where a socket's peer is: its address, or for IPv6 the part of it that one household has for itself. Empty when it
/// has gone already.
std::string NetworkOf(int socket);
