#pragma once

#include "common/core/files.h"
#include "common/core/textencoding.h"
#include "tests/support/tabuser.h"
#include "tests/support/testbase.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPlainTextEdit>

// A user in the Glossaire tab of a new base.
class GlossaryUser : public TabUser
{
public:
    GlossaryUser() { show(tarnel::Domain::Glossaire); }

    QLineEdit &word() { return *control<QLineEdit>("TextTermeGlossaire"); }
    QPlainTextEdit &definition() { return *control<QPlainTextEdit>("TextDefinitionGlossaire"); }
    QComboBox &langue() { return *control<QComboBox>("ListeLangueGlossaire"); }

    void type(const QString &sujet, const QString &terme, const QString &text, const QString &language = {})
    {
        themeBox().setEditText(sujet);
        word().setText(terme);
        definition().setPlainText(text);
        langue().setEditText(language);
    }
    void add(const QString &sujet, const QString &terme, const QString &text, const QString &language = {})
    {
        type(sujet, terme, text, language);
        command("ajouter");
    }
    void answer(const QString &key, Answer answer)
    {
        host.answers = { answer };
        command(key);
    }

    static void clickRow(RecordView &list, int row)
    {
        const QPoint place = list.visualRect(list.model()->index(row, 0)).center();
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, place);
    }

    // What the base holds for the Document in front, oldest first: "Sujet/mot=définition".
    QStringList stored()
    {
        QStringList termes;
        for (const tarnel::TermeRecord &terme : must(base().termes().ofDocument(document().id())))
            termes << terme.themeLabel + '/' + terme.terme + '=' + terme.definition;
        return termes;
    }

    void import(const QByteArray &bytes)
    {
        must(writeFile(path("termes.GLO"), bytes));
        host.files = { path("termes.GLO") };
        click("MenuDomaineImportGLO");
    }
};
