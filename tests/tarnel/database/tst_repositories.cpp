#include "common/core/dates.h"
#include "common/core/files.h"
#include "tests/support/testbase.h"

#include <QTest>

using namespace tarnel;

namespace
{

const QString awkward = "l'été \"100 %\" _ ; -- œ 日本\nsuite";

ReferenceRecord fullReference(RecordId document, RecordId theme)
{
    return { 0, document, theme, "Histoire", "[Dupont 98]", true, awkward, "vol", "pays", "1-9", "mai",
        "1999-2000", "300", "2", "mots", "notes", "Dupont", "Revue", "Édition", "Essai", "Français", "2-07",
        "Court" };
}

MediaElement mediaElement(TestBase &base, Domain domain, const QString &path)
{
    MediaElement element;
    element.document = base.document;
    element.theme = must(base.themes().add(base.document, domain, defaultTheme)).id;
    element.libelle = " Été ";
    element.path = path;
    element.info = awkward;
    return element;
}

QString makeFile(TestBase &base, const QString &name, int size)
{
    const QString path = base.folder.filePath(name);
    must(writeFile(path, QByteArray(size, 'x')));
    return path;
}

// One row in every table that a Document owns.
void fill(TestBase &base, RecordId document)
{
    const auto theme = [&](Domain domain) { return must(base.themes().add(document, domain, "T")).id; };
    const RecordId node
        = must(base.niveaux().add(document, { "n", NodeKind::Feuille, "{x}" }, Place::LastChild, noNode));
    must(base.niveaux().setStyle(document, node, must(base.styles().add({}))));
    must(base.references().add(fullReference(document, theme(Domain::Bibliographie))));
    must(base.termes().add({ 0, document, theme(Domain::Glossaire), {}, "mot", "sens", {} }));
    for (const Domain domain : { Domain::Image, Domain::Son, Domain::Film, Domain::Fichier }) {
        MediaElement element;
        element.document = document;
        element.theme = theme(domain);
        element.libelle = "e";
        element.path = makeFile(base, "e.bin", 1);
        must(base.media(domain).add(element));
    }
}

} // namespace

class RepositoriesTest : public QObject
{
    Q_OBJECT

private slots:
    void documents()
    {
        TestBase base;
        DocumentRecord given = { 0, 0, "Été", "su", "au", "ma", "or", "ca", "mo", awkward, "ve", {}, {} };
        given.id = must(base.documents().add(given));
        base.reopen();
        const DocumentRecord read = must(base.documents().get(given.id));
        QVERIFY(must(base.styles().find(read.style)));
        given.style = read.style;
        given.dateCreation = given.dateModification = sDateDuJour();
        QVERIFY(read == given);

        QCOMPARE(must(base.documents().find("éTÉ")), given.id);
        QVERIFY(!must(base.documents().find("Ete")));
        given.titre = "  ";
        const Statistics before = must(base.statistics());
        QVERIFY(!base.documents().add(given));
        QVERIFY(must(base.statistics()) == before);
        given.titre = "Hiver";
        must(base.documents().update(given));
        QCOMPARE(must(base.documents().all()).back().titre, "Hiver");
        given.id = 99;
        QVERIFY(base.documents().update(given).reason().contains(
            "Aucun enregistrement dans la table <Document>"));
    }

    void deletingADocumentTakesAllItsRowsAndNoOther()
    {
        TestBase base;
        fill(base, base.document);
        const Statistics before = must(base.statistics());
        QVERIFY(before == (Statistics{ 1, 3, 1, 1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 4 }));

        const RecordId other = base.addDocument("Autre");
        fill(base, other);
        const RecordId node = must(base.niveaux().add(other, { "n" }, Place::LastChild, noNode));
        must(base.niveaux().setStyle(other, node, must(base.documents().get(base.document)).style));
        must(base.documents().remove(other));
        QVERIFY(must(base.statistics()) == before);
        QCOMPARE(base.shell("SELECT count(*) FROM ListeSujet"), "6");
        QVERIFY(base.addDocument("Troisième") > other);
    }

    void stylesAndAppearance()
    {
        TestBase base;
        const TextStyle style = { "Garamond", 10.5, true, false, true, false, Qt::black, Alignement::Centre };
        const RecordId id = must(base.styles().add(style));
        const TreeAppearance look
            = { 2, 22.5, 0, { "Arial", 12, false, true, false, true, {}, Alignement::Gauche } };
        must(base.appearances().store(base.document, look));
        base.reopen();
        QVERIFY(must(base.styles().find(id)) == style);
        QVERIFY(must(base.appearances().get(base.document)) == look);
        QCOMPARE(must(base.statistics()).styles, 3);
        QCOMPARE(
            base.shell("SELECT Alignement, Couleur FROM ListeStyle WHERE Police = 'Garamond'"), "Centré|0");
        QVERIFY(!base.styles().update(99, style));

        base.shell("DELETE FROM ListeTreeView");
        QVERIFY(must(base.appearances().get(base.document)) == TreeAppearance());
        QCOMPARE(must(base.statistics()).arborescences, 1);
    }

    void labelsIgnoreCaseButNotAccents()
    {
        TestBase base;
        ChoiceRepository auteurs = base.choices(Choice::Auteur);
        const AddedLabel first = must(auteurs.add("  Émile "));
        QVERIFY(first.isNew);
        const AddedLabel again = must(auteurs.add("éMILE"));
        QVERIFY(again.id == first.id && !again.isNew);
        QVERIFY(!must(auteurs.find("Emile")));
        QVERIFY(!must(auteurs.find("_mile")));
        QVERIFY(!must(base.choices(Choice::Revue).find("Émile")));
        QVERIFY(!auteurs.add("  "));
        QVERIFY(!auteurs.rename(first.id, " "));
        QVERIFY(!auteurs.rename(99, "x"));
        QCOMPARE(must(auteurs.label(first.id)), "Émile");

        must(auteurs.rename(first.id, " Zoé "));
        QCOMPARE(must(auteurs.find("ZOÉ")), first.id);
        QVERIFY(must(auteurs.list()) == (Labels{ { first.id, "Zoé" } }));

        const RecordId modele = must(base.modeles().store("Court", "<REF>")).id;
        must(base.modeles().store("COURT", "<REF3>"));
        QVERIFY(must(base.modeles().all()) == (std::vector<ModeleRecord>{ { modele, "Court", "<REF3>" } }));
    }

    void themesAreExactAndGoWithTheirElements()
    {
        TestBase base;
        fill(base, base.document);
        ThemeRepository themes = base.themes();
        QVERIFY(!must(themes.find(base.document, Domain::Son, "t")));
        QVERIFY(!must(themes.find(base.document, Domain::Son, "T ")));
        QVERIFY(!must(themes.find(base.addDocument("Autre"), Domain::Son, "T")));
        QVERIFY(!themes.add(base.document, Domain::Son, ""));
        QCOMPARE(
            base.shell("SELECT group_concat([Type Sujet]) FROM ListeSujet NOT INDEXED"), "20,10,30,40,50,60");

        const RecordId theme = *must(themes.find(base.document, Domain::Son, "T"));
        must(themes.rename(theme, awkward));
        QVERIFY(must(themes.list(base.document, Domain::Son)) == (Labels{ { theme, awkward } }));
        Statistics expected = must(base.statistics());
        must(themes.remove(theme));
        --expected.sons;
        --expected.referencesFichiers;
        QVERIFY(must(base.statistics()) == expected);
        QVERIFY(!themes.rename(theme, "x"));
    }

    void references()
    {
        TestBase base;
        const RecordId theme = must(base.themes().add(base.document, Domain::Bibliographie, "Histoire")).id;
        must(base.modeles().store("Court", "<REF>"));
        ReferenceRecord given = fullReference(base.document, theme);
        given.id = must(base.references().add(given));
        base.reopen();
        QVERIFY(must(base.references().get(given.id)) == given);
        QVERIFY(must(base.references().ofTheme(theme)) == std::vector{ given });
        QCOMPARE(must(base.references().annees()), QStringList{ "1999-2000" });
        QCOMPARE(base.shell("SELECT [Pays/Ville], [Nombre pages], [Nombre tomes], Pages FROM Bibliographie"),
            "pays|300|2|1-9");

        given.auteur = "DUPONT";
        given.revue = "";
        given.modele = "Inconnu";
        given.reference = "[Dupont 99]";
        must(base.references().update(given));
        must(base.choices(Choice::Genre).remove(*must(base.choices(Choice::Genre).find("Essai"))));
        given.auteur = "Dupont";
        given.modele = given.genre = "";
        QVERIFY(must(base.references().ofDocument(base.document)) == std::vector{ given });
        QCOMPARE(must(base.references().findInDocument(base.document, "[dupont 99]")).size(), 1u);

        given.id = 99;
        given.auteur = "Martin";
        QVERIFY(!base.references().update(given));
        QVERIFY(!must(base.choices(Choice::Auteur).find("Martin")));
    }

    void termesAndLookUps()
    {
        TestBase base;
        TermeRepository termes = base.termes();
        const RecordId sujet = must(base.themes().add(base.document, Domain::Glossaire, "Arts")).id;
        TermeRecord art = { 0, base.document, sujet, "Arts", "Art", awkward, "Latin", true, false, true };
        art.id = must(termes.add(art));
        const RecordId depart = must(termes.add({ 0, base.document, sujet, {}, "départ", {}, {} }));
        QVERIFY(!termes.add({ 0, base.document, sujet, {}, "  ", {}, {} }));
        QVERIFY(!termes.add({ 0, base.document, 0, {}, "mot", {}, {} }));
        base.reopen();
        QVERIFY(must(termes.get(art.id)) == art);

        QCOMPARE(must(termes.find(sujet, "Art")), art.id);
        QVERIFY(!must(termes.find(sujet, "art")));
        QVERIFY(!must(termes.find(sujet, "Art", art.id)));
        QVERIFY(must(termes.findInDocument(base.document, "ART"))
            == (std::vector<ListedElement>{ { art.id, sujet, "Art" } }));
        QCOMPARE(must(termes.findContaining(base.document, "art")).size(), 2u);
        QVERIFY(must(termes.findContaining(base.document, "%")).empty());

        TermeRecord changed
            = { art.id, base.document, sujet, "Arts", "Autre", "sens", "", false, true, false };
        must(termes.update(changed));
        changed.terme = "Art";
        must(termes.remove(depart));
        QVERIFY(!termes.remove(depart));
        QVERIFY(!must(termes.listed(depart)));
        QVERIFY(must(termes.ofDocument(base.document)) == std::vector{ changed });
        QCOMPARE(must(termes.countInTheme(sujet)), 1);
    }

    void mediaFieldsComeBack()
    {
        TestBase base;
        const QString path = makeFile(base, "l'été #1.avi", 1'234'567);
        using E = MediaElement;
        const std::map<Domain, std::vector<QString E::*>> fields = {
            { Domain::Image,
                { &E::largeur, &E::hauteur, &E::resolution, &E::format, &E::mode, &E::couleurs } },
            { Domain::Son, { &E::format, &E::canal, &E::taux, &E::taille } },
            { Domain::Film,
                { &E::auteur, &E::realisateur, &E::acteur, &E::date, &E::duree, &E::categorie, &E::type,
                    &E::format, &E::canal, &E::taux, &E::taille, &E::commentaire, &E::numerique, &E::image,
                    &E::participant, &E::lieu, &E::jourNuit, &E::interieurExterieur, &E::decor, &E::plan,
                    &E::effets, &E::technique } },
            { Domain::Fichier, {} },
        };
        for (const auto &[domain, own] : fields) {
            MediaElement given = mediaElement(base, domain, path);
            given.sonorise = domain == Domain::Film;
            for (size_t i = 0; i < own.size(); ++i)
                given.*own[i] = ' ' + QString::number(i);
            given.id = must(base.media(domain).add(given));
            base.reopen();
            const MediaElement read = must(base.media(domain).get(given.id));
            QCOMPARE(read.fichier.tailleKo, "1 234");
            QCOMPARE(read.fichier.nom, "l'été #1.avi");
            given.fichier = read.fichier;
            QVERIFY(read == given);
            QCOMPARE(must(base.media(domain).findByPath(given.theme, path)), given.id);
        }
    }

    void theFileReferenceFollowsThePath()
    {
        TestBase base;
        MediaRepository images = base.media(Domain::Image);
        const QString missing = base.folder.filePath("absent.bmp");
        QCOMPARE(images.add(mediaElement(base, Domain::Image, missing)).reason(),
            "Fichier inexistant : " + missing);
        const RecordId id = must(images.add(mediaElement(base, Domain::Image, makeFile(base, "a.bmp", 999))));
        MediaElement element = must(images.get(id));
        QCOMPARE(element.fichier.tailleKo, "0");

        makeFile(base, "a.bmp", 12'345);
        must(images.update(element));
        const MediaElement refreshed = must(images.get(id));
        QCOMPARE(refreshed.fichier.id, element.fichier.id);
        QCOMPARE(refreshed.fichier.tailleKo, "12");

        QFile::remove(element.path);
        element.libelle = "Absente";
        must(images.update(element));
        const MediaElement away = must(images.get(id));
        QVERIFY(away.libelle == "Absente" && away.fichier == refreshed.fichier);

        element.path = missing;
        element.libelle = "Refusée";
        QCOMPARE(images.update(element).reason(), "Fichier inexistant : " + missing);
        QVERIFY(must(images.get(id)) == away);

        element.path = makeFile(base, "b.bmp", 1);
        must(images.update(element));
        QCOMPARE(must(images.get(id)).path, element.path);
        QCOMPARE(must(base.statistics()).referencesFichiers, 1);
        must(images.remove(id));
        QCOMPARE(must(base.statistics()).referencesFichiers, 0);
    }
};

QTEST_GUILESS_MAIN(RepositoriesTest)
#include "tst_repositories.moc"
