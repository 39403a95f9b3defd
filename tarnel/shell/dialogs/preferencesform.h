#pragma once

namespace tarnel
{

class Session;

// Lets the user change the options. The window has no cancel: closing it saves them.
void AffichePreferences(Session &session);

} // namespace tarnel
