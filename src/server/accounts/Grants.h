#pragma once

#include <cstdint>
#include <string>

struct Server;

/// What the operator gives away: items for one account, handed over at its next login, and codes that
/// anyone may redeem for a product.
namespace Grants {

void Install(Server& server);
/// An item as the game reads it, such as "gold=500" or "(prize)rubins=5".
void Add(Server& server, int64_t account, const std::string& item);

}  // namespace Grants
