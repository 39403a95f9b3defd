#include "tarnel/docwindow/text/formatcommands.h"

#include "common/gui/widgets/richtextedit.h"
#include "common/gui/windows/fontdialog.h"
#include "tarnel/core/text/selectionformat.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/text/formatdialogs.h"

namespace tarnel
{

namespace
{

QTextCursor selectionOf(const EditionForm &window)
{
    return window.editor().textCursor();
}

void restyle(EditionForm &window, const TextStyle &from, const TextStyle &to)
{
    QTextCursor selection = selectionOf(window);
    changeCharacterStyle(selection, from, to);
    if (!selection.hasSelection())
        window.editor().setTextCursor(selection); // it carries the format of what is typed next
    window.editor().setFocus();
}

} // namespace

void toggleEffect(EditionForm &window, Effect effect)
{
    const TextStyle from = characterStyle(selectionOf(window));
    TextStyle to = from;
    to.*effect = !(from.*effect);
    restyle(window, from, to);
}

bool hasEffect(const EditionForm &window, Effect effect)
{
    return characterStyle(selectionOf(window)).*effect;
}

void AligneParagraphe(EditionForm &window, Qt::Alignment alignment)
{
    changeParagraphs(selectionOf(window), [&](RtfLayout &layout) { layout.alignment = alignment; });
}

bool isAligned(const EditionForm &window, Qt::Alignment alignment)
{
    return paragraphAlignment(selectionOf(window)) == alignment;
}

void FormateCaracteres(EditionForm &window)
{
    const TextStyle shown = characterStyle(selectionOf(window));
    if (const auto chosen = bGetDialogFont(shown))
        restyle(window, shown, *chosen);
}

void FormateParagraphe(EditionForm &window)
{
    if (const auto chosen = chooseAlignment(paragraphAlignment(selectionOf(window))))
        AligneParagraphe(window, *chosen);
}

void FormateTabulations(EditionForm &window)
{
    const QList<RtfTab> shown = paragraphLayout(selectionOf(window)).tabs;
    if (const auto chosen = editTabStops(shown); chosen && *chosen != shown)
        changeParagraphs(selectionOf(window), [&](RtfLayout &layout) { layout.tabs = *chosen; });
}

void formatMargins(EditionForm &window)
{
    const RtfLayout first = paragraphLayout(selectionOf(window));
    const Margins shown{ first.left, first.right };
    const auto chosen = editMargins(shown);
    if (!chosen || *chosen == shown)
        return;
    QTextCursor whole = selectionOf(window);
    whole.select(QTextCursor::Document);
    changeParagraphs(whole, [&](RtfLayout &layout) {
        layout.left = chosen->left;
        layout.right = chosen->right;
        // A hanging first line would begin left of the editor, out of sight.
        layout.firstLine = std::max(layout.firstLine, -layout.left);
    });
}

void formatColour(EditionForm &window)
{
    if (const auto chosen = choosePaletteColour())
        restyle(window, {}, { .couleur = *chosen });
}

} // namespace tarnel
