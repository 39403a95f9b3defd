#pragma once

namespace velmo
{

class Session;

// The editor of the reference models. What is saved in it reaches the session, and the references of the
// open bibliography, at once.
void EditeModelesBiblio(Session &session);

} // namespace velmo
