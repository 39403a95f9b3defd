#include "common/documents/bibliography/modeles.h"

#include "common/core/markup/uniquenames.h"
#include "common/core/settings.h"
#include "common/documents/bibliography/referencerenderer.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

namespace
{

const QHash<QString, QString ReferenceBiblio::*> fields{
    { "reference", &ReferenceBiblio::reference },
    { "auteurs", &ReferenceBiblio::auteurs },
    { "norme", &ReferenceBiblio::norme },
    { "titre", &ReferenceBiblio::titre },
    { "revue", &ReferenceBiblio::revue },
    { "edition", &ReferenceBiblio::edition },
    { "pays", &ReferenceBiblio::pays },
    { "volume", &ReferenceBiblio::volume },
    { "date", &ReferenceBiblio::date },
    { "pages", &ReferenceBiblio::pages },
    { "annee", &ReferenceBiblio::annee },
    { "isbn", &ReferenceBiblio::isbn },
    { "description", &ReferenceBiblio::description },
};

// The reference of every case; a case names the fields in which its own differs.
ReferenceBiblio dupont()
{
    ReferenceBiblio reference;
    reference.reference = "[Dupont 98]";
    reference.auteurs = "Dupont J.";
    reference.titre = "L'été";
    reference.revue = "Revue";
    reference.edition = "Edition";
    reference.pays = "Paris";
    reference.volume = "3";
    reference.date = "mai";
    reference.pages = "12-15";
    reference.annee = "1998";
    reference.description = "Un résumé.";
    return reference;
}

// Sections that begin with a line "=== name".
QHash<QString, QString> sections(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    QHash<QString, QString> found;
    QString name;
    for (const QString &line : QString::fromUtf8(file.readAll()).split('\n')) {
        if (line.startsWith("=== "))
            found[name = line.mid(4)] = "";
        else
            found[name] += line + "\n";
    }
    found[name].chop(1); // the split gives one line after the last line's end
    return found;
}

void apply(const QString &lines, ReferenceBiblio &reference)
{
    QString ReferenceBiblio::*champ = nullptr;
    for (const QString &line : lines.split('\n', Qt::SkipEmptyParts)) {
        if (line.startsWith('+')) {
            reference.*champ += "\n" + line.mid(1);
            continue;
        }
        champ = fields.value(line.section('=', 0, 0));
        QVERIFY2(champ, qPrintable(line));
        reference.*champ = line.section('=', 1);
    }
}

} // namespace

class TestModeles : public QObject
{
    Q_OBJECT

private slots:
    void rendersAsWorkedOutByHand_data()
    {
        QTest::addColumn<QString>("path");
        const QDir folder(TEST_DATA "/modeles");
        for (const QString &name : folder.entryList({ "*.txt" }))
            QTest::newRow(qPrintable(name)) << folder.filePath(name);
    }

    void rendersAsWorkedOutByHand()
    {
        QFETCH(QString, path);
        const auto parts = sections(path);
        QVERIFY(parts.contains("texte") && parts.contains("html") && parts.contains("rtf"));
        ReferenceBiblio reference = dupont();
        apply(parts["champs"], reference);
        RenderRules rules;
        rules.description = parts.contains("description");

        const QString modele = parts["modele"].chopped(1);
        const auto render = [&](RenderTarget target) {
            return modele == "(aucun)" ? renderFixedLayout(reference, target, rules)
                                       : renderReference(reference, ParsedModele(modele), target, rules);
        };
        QCOMPARE(render(RenderTarget::Text), parts["texte"]);
        QCOMPARE(render(RenderTarget::Html), parts["html"]);
        QCOMPARE(render(RenderTarget::Rtf), parts["rtf"]);
    }

    void paperWrapsTitleAndDescription()
    {
        ReferenceBiblio reference = dupont();
        reference.titre = QString("mot ").repeated(20).trimmed(); // 79 characters
        reference.description = reference.titre;
        RenderRules rules;
        rules.description = true;
        const QString seize = QString("mot ").repeated(16).trimmed();
        const QString dixSept = QString("mot ").repeated(17).trimmed();
        QCOMPARE(renderReference(reference, ParsedModele("<TITRE><CR><DESC.>"), RenderTarget::Printer, rules),
            seize + "\nmot mot mot mot\n\t" + dixSept + "\n\tmot mot mot\n\n");

        const auto passages = referencePassages(reference, nullptr, rules);
        QCOMPARE(passages.size(), size_t(4));
        QCOMPARE(passages[1].text, " Description de l'ouvrage : \n");
        QVERIFY(passages[1].bold && !passages[2].bold && passages[2].italic && !passages[3].italic);
    }

    // A tabulation takes eight of the paper's 79 columns.
    void paperWrapsOnceAndKeepsTheIndent()
    {
        ReferenceBiblio reference = dupont();
        reference.titre = QString("mots ").repeated(40).trimmed();
        reference.description = reference.titre;
        reference.auteurs = QString("nom ").repeated(17) + "fin"; // one column too wide with its comma
        const RenderRules rules{ .description = true };
        const ParsedModele indented("<REF><CR><TAB><TITRE><VIRG><REVUE><CR><DESC.>");
        for (const QString &printed : { renderFixedLayout(reference, RenderTarget::Printer, {}),
                 renderReference(reference, indented, RenderTarget::Printer, rules) }) {
            QVERIFY(printed.count("mots") >= 40);
            for (QString line : printed.split('\n', Qt::SkipEmptyParts).mid(1)) {
                QVERIFY2(line.startsWith('\t'), qPrintable(line));
                QVERIFY2(line.replace('\t', QString(8, ' ')).size() <= 79, qPrintable(line));
            }
        }
    }

    void modelIsChosen()
    {
        ModelesReference modeles;
        modeles.set("Court", "<ANNEE>");
        modeles.set("Auteur", "<AUTEURS>");
        ReferenceBiblio reference = dupont();
        const QString defaut = renderFixedLayout(reference, RenderTarget::Text, {});
        const auto render = [&](const QString &nom) {
            return renderReference(reference, modeles, nom, RenderTarget::Text, {});
        };
        QCOMPARE(render({}), defaut);
        QCOMPARE(render("Court"), "1998\n");
        QCOMPARE(render("Disparu"), defaut);
        reference.modele = "Auteur";
        QCOMPARE(render({}), "Dupont J.\n");
        QCOMPARE(render("Court"), "1998\n");
    }

    void anchorsDifferWithinAPage()
    {
        UniqueNames anchors;
        RenderRules rules;
        rules.anchors = &anchors;
        const ParsedModele modele("<REF>");
        QCOMPARE(renderReference(dupont(), modele, RenderTarget::Html, rules),
            "<A NAME=\"_DUPONT_98_\">[Dupont 98]<BR>\n");
        QCOMPARE(renderReference(dupont(), modele, RenderTarget::Html, rules),
            "<A NAME=\"_DUPONT_98__2\">[Dupont 98]<BR>\n");
    }

    void storeKeepsEveryModel()
    {
        QTemporaryDir folder;
        IniFile settings(folder.filePath("essai.ini"));
        ModelesReference modeles;
        modeles.load(settings);
        const QStringList parDefaut{ "Modèle par défaut", "Référence sur 3 caractères",
            "Référence sur une ligne" };
        QCOMPARE(modeles.names(), parDefaut);

        settings.PutIniInt("ModeleBiblio", "NbModele", 6);
        settings.PutIniString("ModeleBiblio", "DefModele1", "été|<ITALIQUE><TITRE><!ITALIQUE>|fin");
        settings.PutIniString("ModeleBiblio", "DefModele2", "sans barre");
        settings.PutIniString("ModeleBiblio", "DefModele3", "Zoé|1");
        settings.PutIniString("ModeleBiblio", "DefModele4", "Zoé|2");
        settings.PutIniString("ModeleBiblio", "DefModele5", "Non défini|3");
        modeles.load(settings);
        QCOMPARE(modeles.names(), QStringList({ "été", "Non défini_", "Zoé", "Zoé_" }));
        QCOMPARE(modeles.text("été"), "<ITAL><TITRE><!ITAL>|fin");
        QCOMPARE(modeles.text("Zoé_"), "2");

        modeles.remove("Non défini_");
        QVERIFY(modeles.rename("Zoé_", "Abel"));
        modeles.store(settings);
        QVERIFY(settings.save());
        ModelesReference again;
        again.load(IniFile(settings.path()));
        QCOMPARE(again.names(), QStringList({ "Abel", "été", "Zoé" }));
        QCOMPARE(again.text("Abel"), "2");

        // The default models come back only when there is nothing else.
        again.remove("Abel");
        again.remove("été");
        QCOMPARE(again.names(), QStringList("Zoé"));
        again.remove("Zoé");
        QCOMPARE(again.names(), parDefaut);
    }

    void namesAreRefused()
    {
        ModelesReference modeles;
        modeles.set("A", "1");
        modeles.set("B", "2");
        for (const char *nom : { "", "  ", "a|b", "Non défini", " Non défini ", "B", " B" })
            QVERIFY2(!modeles.rename("A", nom), nom);
        QVERIFY(modeles.rename("A", "a"));
        modeles.set("x|y", "3");
        QCOMPARE(modeles.names().size(), 5);
    }
};

QTEST_MAIN(TestModeles)
#include "tst_modeles.moc"
