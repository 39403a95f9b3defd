#pragma once

#include "tarnel/database/mediarepository.h"

class QWidget;

namespace tarnel
{

// Shows the dialog of a film's sequence details, and returns the film with them as the user left them.
MediaElement editSequence(MediaElement film, QWidget *parent);

} // namespace tarnel
