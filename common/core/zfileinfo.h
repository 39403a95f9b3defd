#pragma once

#include <QString>

// The facts about one file that are recorded when it is referenced. What cannot be learned is empty.
struct zFileInfo {
    zFileInfo() = default;
    explicit zFileInfo(const QString &path) { PutFileName(path); }

    // Reads only the file's headers and its version resource. The open base is left unopened.
    void PutFileName(const QString &path);
    // Size, date and time alone, for a file that must not be opened: that would drop our lock on it.
    static zFileInfo withoutOpening(const QString &path);

    // Three groups of digits, whose two blanks are always there: "1 234 567", " 12 345", "  99".
    QString FileSize;
    QString FileSizeKo; // without the last group: "1 234", " 12", and empty below 1,000 bytes
    QString FileSizeMo; // whole millions; empty when FileSizeKo is
    QString FileDate; // dd/mm/yyyy
    QString FileTime; // hh:mm:ss

    // Only a Windows program or library has these.
    QString FileVersion;
    QString LegalCopyright;
    QString FileDescription;
    QString InternalName;
    QString OriginalFilename;
    QString ProductName;
    QString ProductVersion;
    QString CompanyName;

    bool operator==(const zFileInfo &) const = default;
};
