#pragma once

#include <QRect>

class IniFile;

namespace tarnel
{

enum class MovieSize { Natural, Double, SixteenthOfScreen, QuarterOfScreen };

// The player's options. Each member is followed by its key in the section Video of the settings.
struct MovieOptions {
    enum Place { TopLeft, Centre, TopRight };

    bool playAtOnce = false; // play_clip
    bool rewind = false; // rembobine
    bool pauseWhenInactive = false; // stop
    int place = TopRight; // position; any other number means the same, and is kept
    MovieSize size = MovieSize::Natural; // lasts for the run only
};

MovieOptions loadMovieOptions(const IniFile &settings);
void putMovieOptions(IniFile &settings, const MovieOptions &options);

// A picture keeps its proportions, and never outgrows `available`.
QSize pictureSize(MovieSize size, const QSize &natural, const QSize &screen, const QSize &available);
QPoint windowCorner(int place, const QSize &window, const QRect &screen);

} // namespace tarnel
