#pragma once

#include "common/core/host.h"
#include "tarnel/core/media/mediafields.h"
#include "tarnel/media/fieldbindings.h"
#include "tarnel/shared/themedtab.h"

namespace tarnel
{

namespace Ui
{
class MediaTab;
}

struct MediaTexts;

// The Image, Son, Film or Fichier tab.
class MediaTab : public ThemedTab
{
    Q_OBJECT

public:
    MediaTab(DocumentSession &document, Domain domain);
    ~MediaTab() override;

    void addElement() override;
    void modifyElement() override;
    void deleteElement() override;
    void search() override;
    bool hasTypedChanges() const override;

    // Asks for any file of this kind and hands it to the desktop's program. Nothing is recorded.
    void openAnotherFile();
    // The file that the fields name, in the internal player.
    void playInPlayer();

protected:
    bool showFields(RecordId id) override;
    void emptyFields() override;
    QLineEdit *titleField() const override;

private:
    void nameControls();
    void alignLabels();

    MediaElement fields() const;
    void display(const MediaElement &element);
    void startFrom(const MediaElement &element);

    std::optional<MediaElement> acceptedFields(RecordId modified);
    bool refuse(const QString &message, QWidget *field);
    bool acceptTitle(const MediaElement &element);
    bool acceptPath(const MediaElement &element);
    bool confirmSelected(const QString &question, Answer byDefault) const;

    QString askForFile() const;
    void bLitInfosFichier(const QString &path);
    void openFile();

    const MediaTexts &m_texts;
    std::unique_ptr<Ui::MediaTab> m_ui;
    FieldBindings m_bindings;
    MediaElement m_displayed; // holds what has no control here: a film's sequence details
    MediaElement m_untouched; // the fields before the user changed any
    FileFacts m_facts;
};

} // namespace tarnel
