#pragma once

struct ServerOptions;

/// Opens every port, says so on the standard output, and serves until the process is told to end. SIGHUP
/// has it read a renewed certificate. Throws when a port cannot be had.
void Serve(const ServerOptions& options);
