#include "tarnel/shell/documentform.h"

#include "common/core/dates.h"
#include "common/core/text.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windowparts/windowtitle.h"
#include "ui_documentform.h"

#include <QTextCursor>

namespace tarnel
{

namespace
{

constexpr int longestComment = 255;

struct Field {
    QLineEdit *Ui::DocumentForm::*box;
    QString DocumentRecord::*value;
    int longest;
};

constexpr Field fields[] = {
    { &Ui::DocumentForm::txtFields_0, &DocumentRecord::titre, 255 },
    { &Ui::DocumentForm::txtFields_1, &DocumentRecord::sujet, 255 },
    { &Ui::DocumentForm::txtFields_2, &DocumentRecord::auteur, 255 },
    { &Ui::DocumentForm::txtFields_3, &DocumentRecord::manager, 100 },
    { &Ui::DocumentForm::txtFields_4, &DocumentRecord::organisation, 100 },
    { &Ui::DocumentForm::txtFields_5, &DocumentRecord::categorie, 100 },
    { &Ui::DocumentForm::txtFields_6, &DocumentRecord::motsCles, 150 },
    { &Ui::DocumentForm::txtFields_8, &DocumentRecord::version, 10 },
};

// What is typed or pasted beyond the limit is cut off, as in a box of one line.
void limitLength(QPlainTextEdit &box, int longest)
{
    QObject::connect(&box, &QPlainTextEdit::textChanged, &box, [&box, longest] {
        const int surplus = box.document()->characterCount() - 1 - longest;
        QTextCursor cursor = box.textCursor();
        // Undo brings back what was cut off, and Qt crashes when the text is changed meanwhile.
        if (surplus <= 0 || cursor.atStart() || box.document()->isRedoAvailable())
            return;
        cursor.joinPreviousEditBlock();
        cursor.setPosition(std::max(cursor.position() - surplus, 0), QTextCursor::KeepAnchor);
        cursor.removeSelectedText();
        cursor.endEditBlock();
    });
}

class DocumentForm : public QDialog
{
public:
    DocumentForm(const DocumentRecord &document, StoreDocument store)
        : QDialog(dialogParent())
        , m_document(document)
        , m_store(std::move(store))
    {
        m_ui.setupUi(this);
        showHelpLines(this, m_ui.PanelAide);
        setHelpTopic(this, "Documents");
        showDocument();
        connect(m_ui.cmdAdd, &QPushButton::clicked, this, &QDialog::accept);
        connect(m_ui.cmdAnnuler, &QPushButton::clicked, this, &QDialog::reject);
    }

    void useForProperties()
    {
        setWindowTitle("Propriétés du Document : " + literalTitle(trimBlanks(m_document.titre)));
        m_ui.cmdAdd->setText("Modifier");
        m_ui.cmdAdd->setStatusTip("Ferme la fenêtre et lance la mise à jour du Document");
        m_ui.cmdAnnuler->setStatusTip("Ferme la fenêtre sans effectuer de mise à jour");
    }

    void accept() override
    {
        if (m_ui.txtFields_0->text().isEmpty())
            InfoMessage("Vous devez saisir au minimum le Titre");
        else if (m_store(entered()))
            return QDialog::accept();
        m_ui.txtFields_0->setFocus();
    }

private:
    // An imported value may be longer than the limit: it is shown and kept whole.
    void showDocument()
    {
        for (const Field &field : fields) {
            const QString &value = m_document.*field.value;
            (m_ui.*field.box)->setMaxLength(std::max(field.longest, int(value.size())));
            (m_ui.*field.box)->setText(value);
        }
        m_ui.txtFields_7->setPlainText(m_document.commentaire);
        limitLength(*m_ui.txtFields_7, std::max(longestComment, int(m_document.commentaire.size())));
        m_ui.LabelDateCreation->setText(m_document.dateCreation);
        m_ui.LabelDateModification->setText(m_document.dateModification);
    }

    DocumentRecord entered() const
    {
        DocumentRecord document = m_document;
        for (const Field &field : fields)
            document.*field.value = oneLine((m_ui.*field.box)->text());
        document.commentaire = editorText(*m_ui.txtFields_7->document());
        return document;
    }

    Ui::DocumentForm m_ui;
    DocumentRecord m_document;
    StoreDocument m_store;
};

} // namespace

bool askNewDocument(const StoreDocument &store)
{
    const QString today = sDateDuJour();
    return DocumentForm({ .dateCreation = today, .dateModification = today }, store).exec();
}

bool askDocumentProperties(const DocumentRecord &document, const StoreDocument &store)
{
    DocumentForm form(document, store);
    form.useForProperties();
    return form.exec();
}

} // namespace tarnel
