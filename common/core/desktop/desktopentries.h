#pragma once

#include <QStringList>
#include <optional>

// A program as the desktop knows it, read from its .desktop file.
struct DesktopEntry {
    QString path;
    QString name;
    QStringList command; // with its field codes: %f, %U…
    QString folder; // to start in
    QStringList categories;

    // The program and its arguments, for a document or without one.
    QStringList commandFor(const QString &document) const;
};

// The first program, in the order of the user's and the system's preferences, that opens one of these types
// ("text/plain", "x-scheme-handler/https") and can be started here without a terminal.
std::optional<DesktopEntry> defaultApplication(const QStringList &mimeTypes);

// By the name of its file, "org.gnome.Maps.desktop".
std::optional<DesktopEntry> desktopEntry(const QString &id);

// The first one of a category, "Monitor".
std::optional<DesktopEntry> applicationOfCategory(const QString &category);
