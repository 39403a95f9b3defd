#pragma once

#include "common/gui/widgets/recordview.h"
#include "tarnel/shared/themedtab.h"
#include "tests/support/tarnelprogram.h"

#include <QComboBox>
#include <QLabel>

// The composer with a new base, and what a user does in the tab in front, whichever of the six it is.
class TabUser : public Composer
{
public:
    TabUser()
    {
        description = newBase();
        host.questions.clear();
    }

    QString description;

    void show(tarnel::Domain domain)
    {
        window().showDomain(domain);
        QApplication::processEvents();
    }
    void show(RecordId document, tarnel::Domain domain)
    {
        workspace().OuvreFenetreDocument(document);
        show(domain);
    }

    tarnel::ThemedTab &tab() { return *window().currentTab(); }
    RecordView &list() { return *tab().findChild<RecordView *>(); }
    QComboBox &themeBox() { return *control<QComboBox>("Liste(s)?Theme"); }

    // The control of the tab whose name begins like this.
    template <class Control = QWidget> Control *control(const QString &start)
    {
        return tab().findChildren<Control *>(QRegularExpression('^' + start)).value(0);
    }
    bool command(const QString &key) { return click("ToolbarDocument/" + key); }

    void chooseTheme(const QString &label)
    {
        themeBox().setCurrentIndex(themeBox().findText(label));
        emit themeBox().activated(themeBox().currentIndex());
    }
    void select(const QString &text)
    {
        list().setCurrentIndex(list().model()->index(int(listed().indexOf(text)), 0));
    }

    QStringList listed()
    {
        QStringList texts;
        for (int row = 0; row < list().count(); ++row)
            texts << list().model()->index(row, 0).data().toString();
        return texts;
    }

    // The left of the tab: "Mer of 2: Port, [Phare] of 2". The selected element stands in brackets.
    QString lists()
    {
        QStringList texts = listed();
        for (const QModelIndex &selected : list().selectionModel()->selectedIndexes())
            texts[selected.row()] = '[' + texts[selected.row()] + ']';
        const auto counts = tab().findChildren<QLabel *>(QRegularExpression("^LabelNbre"));
        return themeBox().currentText() + " of " + counts[0]->text() + ": " + texts.join(", ") + " of "
            + counts[1]->text();
    }
};
