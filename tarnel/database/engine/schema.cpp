#include "tarnel/database/engine/schema.h"

#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

// Donnees is the last column of its table, so that reading another one never walks through a long text.
const char tables[] = R"(
CREATE TABLE Document (
    Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantStyle INTEGER DEFAULT -1,
    Titre TEXT, Sujet TEXT, Auteur TEXT, Manager TEXT, Organisation TEXT, Categorie TEXT, [Mots cles] TEXT,
    Commentaire TEXT, Version TEXT, [Date de creation] TEXT, [Date de modification] TEXT);

CREATE TABLE ListeNiveau (
    IdentifiantNiveau INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER,
    IdPere INTEGER DEFAULT 0, PositionFils INTEGER, TypeNiveau TEXT, Titre TEXT, CheminNiveau TEXT,
    InfosTemporaire TEXT, IdentifiantStyle INTEGER, Donnees TEXT);
CREATE INDEX ListeNiveau_Arbre ON ListeNiveau (IdentifiantDocument, IdPere, PositionFils, TypeNiveau, Titre);
CREATE INDEX ListeNiveau_Style ON ListeNiveau (IdentifiantStyle);

CREATE TABLE ListeUniteTextuelle (IdentifiantUniteTextuelle INTEGER PRIMARY KEY AUTOINCREMENT);

CREATE TABLE ListeTreeView (
    IdentifiantTreeView INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER,
    IdentifiantStyle INTEGER, Style INTEGER, Indentation REAL, LineStyle INTEGER);

CREATE TABLE ListeStyle (
    IdentifiantStyle INTEGER PRIMARY KEY AUTOINCREMENT, Police TEXT, Taille REAL,
    Gras INTEGER, Italique INTEGER, Souligne INTEGER, Barre INTEGER, Alignement TEXT, Couleur TEXT);

CREATE TABLE ListeSujet (
    Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER, Libelle TEXT,
    [Type Sujet] INTEGER DEFAULT 0);
CREATE INDEX ListeSujet_Libelle ON ListeSujet (IdentifiantDocument, [Type Sujet], Libelle);

CREATE TABLE Terme (
    IdentifiantTerme INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER, Sujet INTEGER,
    Terme TEXT, Recherche TEXT, Langue INTEGER DEFAULT 0, Lematiser INTEGER DEFAULT 0,
    Majuscule INTEGER DEFAULT 0, MajusculeLettre1 INTEGER DEFAULT 0, Definition TEXT);

CREATE TABLE Bibliographie (
    Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER, Theme INTEGER,
    Reference TEXT, Recherche TEXT, Norme INTEGER DEFAULT 0, Titre TEXT, Auteur INTEGER, Revue INTEGER,
    [Collection/Edition] INTEGER, Volume TEXT, [Pays/Ville] TEXT, Pages TEXT, Date TEXT, Annee TEXT,
    [Nombre pages] TEXT, [Nombre tomes] TEXT, Genre INTEGER, Langue INTEGER, [Mots cles] TEXT, ISBN INTEGER,
    Modele INTEGER, Notes TEXT);

CREATE TABLE ReferenceFichier (
    Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantDocument INTEGER, Nom TEXT, Localisation TEXT,
    LibelleSupport TEXT, Date TEXT, Heure TEXT, Version TEXT, Copyright TEXT, Product TEXT, Societe TEXT,
    [Type Drive] INTEGER, TailleKo TEXT);
CREATE INDEX ReferenceFichier_Nom ON ReferenceFichier (Nom);
)";

void createMediaTable(Connection &connection, Domain domain, const QByteArray &ownColumns)
{
    connection.runScript("CREATE TABLE " + tableOf(domain).name
        + " (Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, IdentifiantFichier INTEGER DEFAULT -1,"
          " Libelle TEXT, Recherche TEXT, IdentifiantDocument INTEGER, Sujet INTEGER, "
        + ownColumns + "info TEXT)");
}

void createIndex(Connection &connection, const QByteArray &table, const char *name, const QByteArray &columns)
{
    connection.runScript("CREATE INDEX " + table + '_' + name + " ON " + table + " (" + columns + ')');
}

void createChoiceTable(Connection &connection, Choice choice)
{
    const QByteArray table = tableOf(choice);
    connection.runScript("CREATE TABLE " + table
        + " (Identifiant INTEGER PRIMARY KEY AUTOINCREMENT, Libelle TEXT, Recherche TEXT"
        + (choice == Choice::Modele ? ", Modele TEXT)" : ")"));
    createIndex(connection, table, "Recherche", "Recherche");
}

bool hasTable(Connection &connection, const QString &table)
{
    return Statement(connection, "SELECT 1 FROM sqlite_master WHERE name = ?", table).next();
}

} // namespace

void createTables(Connection &connection)
{
    connection.runScript(tables);
    for (const Choice choice : { Choice::Auteur, Choice::Revue, Choice::Collection, Choice::Genre,
             Choice::Langue, Choice::ISBN, Choice::Modele })
        createChoiceTable(connection, choice);

    createMediaTable(connection, Domain::Image,
        "largeur TEXT, hauteur TEXT, resolution TEXT, format TEXT, mode TEXT, couleurs TEXT, ");
    createMediaTable(connection, Domain::Son, "format TEXT, canal TEXT, taux TEXT, Taille TEXT, ");
    createMediaTable(connection, Domain::Film,
        "Auteur TEXT, realisateur TEXT, acteur TEXT, Date TEXT, duree TEXT, Categorie TEXT, type TEXT, "
        "format TEXT, sonorise INTEGER DEFAULT 0, canal TEXT, taux TEXT, Taille TEXT, Commentaire TEXT, "
        "numerique TEXT, image TEXT, participant TEXT, lieu TEXT, jour_nuit TEXT, interieur_exterieur TEXT, "
        "decor TEXT, [plan] TEXT, effets TEXT, technique TEXT, ");
    createMediaTable(connection, Domain::Fichier, {});

    for (const Domain domain : themedDomains) {
        const ElementTable &table = tableOf(domain);
        createIndex(connection, table.name, "Theme", table.theme + ", " + table.text);
        createIndex(connection, table.name, "Recherche", "IdentifiantDocument, Recherche");
        if (isMedia(domain))
            createIndex(connection, table.name, "Fichier", "IdentifiantFichier");
    }
}

void checkTables(Connection &connection)
{
    if (!hasTable(connection, "Document"))
        throw DatabaseError{ missingLists(connection).first() };
}

QStringList missingLists(Connection &connection)
{
    const std::pair<QString, QString> lists[] = {
        { "Document", "Chargement de la liste des Documents impossible." },
        { "ListeStyle", "Chargement de liste des Styles de la base impossible." },
        { "ReferenceFichier", "Chargement de liste des Références Fichiers de la base impossible." },
        { "Bibliographie", "Chargement de liste des Références Bibliographiquess de la base impossible." },
        { "Terme", "Chargement de liste des Termes de la base impossible." },
        { "ListeSujet", "Chargement de la liste des Sujets de la base impossible." },
    };
    QStringList sentences;
    for (const auto &[table, sentence] : lists)
        if (!hasTable(connection, table))
            sentences += sentence + "\nLa table <" + table + "> n'existe pas";
    return sentences;
}

const ElementTable &tableOf(Domain domain)
{
    static const ElementTable elementTables[] = {
        { "Bibliographie", "Identifiant", "Theme", "Reference", 20 },
        { "Terme", "IdentifiantTerme", "Sujet", "Terme", 10 },
        { "Image", "Identifiant", "Sujet", "Libelle", 30 },
        { "Son", "Identifiant", "Sujet", "Libelle", 40 },
        { "Film", "Identifiant", "Sujet", "Libelle", 50 },
        { "Fichier", "Identifiant", "Sujet", "Libelle", 60 },
    };
    Q_ASSERT(domain != Domain::Zozi);
    return elementTables[int(domain) - int(Domain::Bibliographie)];
}

QByteArray tableOf(Choice choice)
{
    static const QByteArray names[] = { "ListeAuteur", "ListeRevue", "ListeCollection", "ListeGenre",
        "ListeLangue", "ListeISBN", "ListeModeleBiblio" };
    return names[int(choice)];
}

QByteArray inRowOrder(Domain domain, const QByteArray &column)
{
    const ElementTable &table = tableOf(domain);
    return "WHERE e." + table.key + " IN (SELECT " + table.key + " FROM " + table.name + " WHERE " + column
        + " = ?)";
}

} // namespace tarnel
