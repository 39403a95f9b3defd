#include "tarnel/media/player/movieoptions.h"

#include "common/core/settings.h"

namespace tarnel
{

namespace
{

const QString section = "Video";

constexpr std::pair<const char *, bool MovieOptions::*> movieSwitches[] = {
    { "stop", &MovieOptions::pauseWhenInactive },
    { "rembobine", &MovieOptions::rewind },
    { "play_clip", &MovieOptions::playAtOnce },
};

QSize wantedSize(MovieSize size, const QSize &natural, const QSize &screen)
{
    switch (size) {
    case MovieSize::Double:
        return natural * 2;
    case MovieSize::SixteenthOfScreen:
        return natural.scaled(screen / 4, Qt::KeepAspectRatio);
    case MovieSize::QuarterOfScreen:
        return natural.scaled(screen / 2, Qt::KeepAspectRatio);
    case MovieSize::Natural:
        break;
    }
    return natural;
}

} // namespace

MovieOptions loadMovieOptions(const IniFile &settings)
{
    MovieOptions options;
    options.place = settings.iGetIniInt(section, "position", options.place);
    for (const auto &[key, member] : movieSwitches)
        options.*member = settings.bGetIniBoolean(section, key, options.*member);
    return options;
}

void putMovieOptions(IniFile &settings, const MovieOptions &options)
{
    settings.PutIniInt(section, "position", options.place);
    for (const auto &[key, member] : movieSwitches)
        settings.PutIniInt(section, key, options.*member ? 1 : 0);
}

QSize pictureSize(MovieSize size, const QSize &natural, const QSize &screen, const QSize &available)
{
    const QSize wanted = wantedSize(size, natural, screen);
    return wanted.boundedTo(available) == wanted ? wanted : wanted.scaled(available, Qt::KeepAspectRatio);
}

QPoint windowCorner(int place, const QSize &window, const QRect &screen)
{
    const QSize spare = (screen.size() - window).expandedTo({ 0, 0 });
    if (place == MovieOptions::TopLeft)
        return screen.topLeft();
    if (place == MovieOptions::Centre)
        return screen.topLeft() + QPoint(spare.width() / 2, spare.height() / 2);
    return screen.topLeft() + QPoint(spare.width(), 0);
}

} // namespace tarnel
