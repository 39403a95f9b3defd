#include "tarnel/docwindow/text/formatcommands.h"

#include "common/gui/windows/fontdialog.h"
#include "tarnel/core/text/selectionformat.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "tarnel/docwindow/text/uniteditor.h"

namespace tarnel
{

namespace
{

QTextCursor selectionOf(const EditionForm &window)
{
    return window.editor().textCursor();
}

// Wherever the focus was, the user goes on in the text, also after a dialog that was cancelled.
QTextCursor takeSelection(EditionForm &window)
{
    window.editor().setFocus();
    return selectionOf(window);
}

void restyle(EditionForm &window, const PartialStyle &change)
{
    QTextCursor selection = takeSelection(window);
    changeCharacterStyle(selection, change);
    if (!selection.hasSelection())
        window.editor().setTextCursor(selection); // it carries the format of what is typed next
}

} // namespace

void toggleEffect(EditionForm &window, Effect effect)
{
    PartialStyle change;
    change.*effect = !hasEffect(window, effect);
    restyle(window, change);
}

bool hasEffect(const EditionForm &window, Effect effect)
{
    return (characterStyle(selectionOf(window)).*effect).value_or(false);
}

void AligneParagraphe(EditionForm &window, Qt::Alignment alignment)
{
    changeParagraphs(takeSelection(window), [&](RtfLayout &layout) { layout.alignment = alignment; });
}

bool isAligned(const EditionForm &window, Qt::Alignment alignment)
{
    return paragraphAlignment(selectionOf(window)) == alignment;
}

void FormateCaracteres(EditionForm &window)
{
    if (const auto chosen = bGetDialogFont(characterStyle(takeSelection(window))))
        restyle(window, *chosen);
}

void FormateParagraphe(EditionForm &window)
{
    if (const auto chosen = chooseAlignment(paragraphAlignment(takeSelection(window))))
        AligneParagraphe(window, *chosen);
}

void FormateTabulations(EditionForm &window)
{
    const QTextCursor selection = takeSelection(window);
    if (const auto chosen = editTabStops(paragraphLayout(selection).tabs))
        changeParagraphs(selection, [&](RtfLayout &layout) { layout.tabs = *chosen; });
}

void formatMargins(EditionForm &window)
{
    QTextCursor whole = takeSelection(window);
    const auto typed
        = editMargins({ commonLength(whole, &RtfLayout::left), commonLength(whole, &RtfLayout::right) });
    if (!typed)
        return;
    whole.select(QTextCursor::Document);
    changeParagraphs(whole, [&](RtfLayout &layout) {
        layout.right = typed->right.value_or(layout.right);
        if (!typed->left)
            return;
        layout.left = *typed->left;
        // A hanging first line would begin left of the editor, out of sight.
        layout.firstLine = std::max(layout.firstLine, -layout.left);
    });
}

void formatColour(EditionForm &window)
{
    if (const auto chosen = choosePaletteColour())
        restyle(window, { .couleur = *chosen });
}

} // namespace tarnel
