#pragma once

struct Server;

/// The challenges of the day. They follow from the date alone, so nobody has to publish them.
namespace Challenges {

void Install(Server& server);

}  // namespace Challenges
