#pragma once

#include "common/core/recentfiles.h"
#include "common/documents/exchange/exchangefile.h"
#include "tarnel/core/description.h"
#include "tarnel/core/documentsession.h"
#include "tarnel/core/options.h"
#include "tarnel/database/base.h"

namespace tarnel
{

// The composer without its windows: the options, the recent bases, the one open base and its open Documents.
class Session : public QObject
{
    Q_OBJECT

public:
    static constexpr int recentSlots = 5;

    explicit Session(IniFile &settings);
    ~Session() override;

    IniFile &settings() const { return m_settings; }
    const Options &options() const { return m_options; }
    void setOptions(const Options &options); // and saves them
    // Writes what was put into the settings, and reports a failure.
    void saveSettings();

    // The format chosen last in an export window. It is never saved.
    ChosenFormat lastExportFormat() const { return m_exportFormat; }
    void setLastExportFormat(const ChosenFormat &chosen) { m_exportFormat = chosen; }

    QStringList recentBases() const { return m_recent.paths(); }
    void forgetRecentBase(const QString &description);

    // These answer without reading the base.
    bool IsBaseOpen() const { return !m_description.isEmpty(); }
    const QString &descriptionPath() const { return m_description; }
    const QString &databasePath() const { return m_database; }
    bool hasDocuments() const { return m_documentCount > 0; }
    // The open base or its description, which nothing may replace. A base that was moved or removed can take
    // its former place again.
    bool isOwnFile(const QString &path) const;

    Base &base() { return m_base; }

    // A failure's reason is the whole message.
    Outcome openBase(const QString &description, const QString &database);
    // Closes the Documents as they are, so their units are stored first. The base is closed whatever the
    // outcome, which is that of its backup.
    Outcome closeBase();
    // Goes on with a copy of the open base, made by copyBase. The Documents stay open.
    Outcome moveTo(const QString &description);
    // Into the description file, if that can be written: the base does not depend on it.
    void rememberPlace(std::optional<LastPlace> place);

    // With its tree read and no node current. It must not be open yet.
    Result<DocumentSession *> openDocument(RecordId id);
    void closeDocument(DocumentSession &document); // as it is
    // It closes only once its rows have gone: after a failure it is still open, with whatever was typed into
    // it.
    Outcome deleteDocument(DocumentSession &document);
    DocumentSession *findDocument(RecordId id) const;
    std::vector<DocumentSession *> documents() const;
    // After one was added.
    void countDocuments();

signals:
    void optionsChanged(); // and are about to be saved, with whatever else is put into the settings now
    void recentBasesChanged();
    void modelesChanged(); // emitted by whoever has changed the base's models of references
    void labelsRespelled(); // the same for the letter case of labels that all Documents share
    void baseOpened();
    void baseClosed(); // whatever names a row of it is void now
    void documentOpened(tarnel::DocumentSession &document);
    void documentClosing(tarnel::DocumentSession &document);
    void documentDeleted(RecordId document);
    // The signal of that name of every open Document.
    void elementsChanged(RecordId document, tarnel::Domain domain, RecordId element);

private:
    void storeRecentBases();

    IniFile &m_settings;
    Options m_options;
    ChosenFormat m_exportFormat;
    RecentFiles m_recent = RecentFiles::withSlots(recentSlots);
    Base m_base;
    QString m_description, m_database;
    int m_documentCount = 0;
    std::vector<std::unique_ptr<DocumentSession>> m_documents;
};

} // namespace tarnel
