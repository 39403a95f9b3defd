#include "tarnel/docwindow/references/followreference.h"

#include "common/core/host.h"
#include "common/documents/lookup.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/windows/voirdata.h"
#include "tarnel/core/references/referencelookup.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/media/mediatexts.h"
#include "tarnel/media/player/movieplayer.h"
#include "tarnel/shared/themedtab.h"

#include <QPlainTextEdit>
#include <QTextBlock>

namespace tarnel
{

namespace
{

QString notFoundMessage(const MediaReference &reference, RecordId document)
{
    switch (reference.domain) {
    case Domain::Image:
        return "La référence de l'Image sélectionnée n'a pas été trouvée.";
    case Domain::Son:
        return "La référence du Son sélectionné n'a pas été trouvée.";
    case Domain::Film:
        return "La référence du Film sélectionné n'a pas été trouvée dans le document n°"
            + QString::number(reference.document.value_or(document));
    default:
        return "La référence du Fichier sélectionné n'a pas été trouvée.";
    }
}

void play(Base &base, const MediaReference &reference, RecordId id)
{
    const Result<MediaElement> element = base.media(reference.domain).get(id);
    if (succeeded(element))
        PlayMovieFile(element->path, *reference.seconds);
}

// What the user types after the film was not meant for the Document that has come to the front with it.
void takeNoText(EditionForm &window)
{
    window.editor().restUntilMoved();
    if (ThemedTab *tab = window.currentTab())
        tab->focusList();
}

void showMedia(Workspace &workspace, RecordId document, const MediaReference &reference)
{
    Base &base = workspace.session().base();
    const auto found = findMedia(base, document, reference);
    if (!succeeded(found, "Erreur lors de la recherche sur un libelle " + mediaTexts(reference.domain).kind))
        return;
    if (!*found)
        return InfoMessage(notFoundMessage(reference, document));
    const CitedMedia &media = **found;
    const EditionForm *before = workspace.activeWindow();
    EditionForm *window = workspace.OuvreFenetreDocument(media.document);
    if (!window)
        return;
    ThemedTab &tab = *window->tab(reference.domain);
    if (reference.seconds) {
        tab.showUnlessTyping(media.element);
        if (window != before)
            takeNoText(*window);
        play(base, reference, media.element);
    } else {
        window->showDomain(reference.domain);
        tab.goToElement(media.element, reference.title);
    }
}

void showFoundText(const QString &text, const Options &options)
{
    if (options.foundTextInViewer)
        showTextWindow(text);
    else
        InfoMessage(text);
}

bool showKeyOrTerm(Session &session, RecordId document, const Citation &citation, EditionForm *window)
{
    const auto found = citation.isReference
        ? findKey(session.base(), document, '[' + citation.text + ']')
        : findTerm(session.base(), document, citation.text, citation.wholeWord);
    if (!succeeded(found) || !*found)
        return false;
    const Domain domain = citation.isReference ? Domain::Bibliographie : Domain::Glossaire;
    if (window)
        window->tab(domain)->showUnlessTyping((*found)->element);
    showFoundText((*found)->text, session.options());
    return true;
}

} // namespace

Citation selectCitation(QTextCursor &cursor, int position)
{
    const QTextBlock block = cursor.document()->findBlock(position);
    const QString line = block.text();
    const int place = position - block.position();
    const std::optional<ReferenceSpan> reference = referenceAt(line, place);
    const ReferenceSpan span = reference ? reference->withoutBrackets() : wordAt(line, place);
    if (span.begin == span.end)
        return {};
    cursor.setPosition(block.position() + int(span.begin));
    cursor.setPosition(block.position() + int(span.end), QTextCursor::KeepAnchor);
    return { span.in(line).trimmed().toString(), wordAround(line, span.begin, span.end),
        reference.has_value() };
}

bool SuitReference(Workspace &workspace, RecordId document, const Citation &citation, EditionForm *window)
{
    if (citation.text.isEmpty())
        return false;
    const BusyScope busy;
    const auto media = citation.isReference ? parseMediaReference(citation.text) : std::nullopt;
    if (!media)
        return showKeyOrTerm(workspace.session(), document, citation, window);
    showMedia(workspace, document, *media); // or a message
    return true;
}

void followReferencesOf(EditionForm &window, Workspace &workspace)
{
    const auto follow = [&window, &workspace](const Citation &citation) {
        return SuitReference(workspace, window.document().id(), citation, &window);
    };
    UnitEditor *editor = &window.editor();
    whenDoubleClicked(editor, [follow, editor](int position) {
        const Citation citation = selectCitation(editor, position);
        // Who comes back must not type over the reference, as long as it is selected.
        if (follow(citation) && citation.isReference)
            editor->restUntilMoved();
    });
    const auto followInDescription
        = [follow](QPlainTextEdit *field, int position) { follow(selectCitation(field, position)); };
    for (const ThemedTab *tab : window.tabs())
        QObject::connect(tab, &ThemedTab::descriptionDoubleClicked, &window, followInDescription);
}

} // namespace tarnel
