#include "common/gui/windowparts/editcommands.h"

#include <QApplication>
#include <QLineEdit>

namespace
{

QWidget *focusedEditor()
{
    QWidget *focus = QApplication::focusWidget();
    // A combo box or a spin box takes the focus for the field inside it.
    if (auto *field = focus ? focus->findChild<QLineEdit *>({}, Qt::FindDirectChildrenOnly) : nullptr)
        if (field->focusProxy() == focus)
            return field;
    return focus;
}

// Qt's editors share the names of these slots, but no base class that has them.
void callSlot(const char *name)
{
    QWidget *editor = focusedEditor();
    if (editor && editor->metaObject()->indexOfSlot((QByteArray(name) + "()").constData()) >= 0)
        QMetaObject::invokeMethod(editor, name);
}

// The slots themselves do not all ask whether the editor is read-only.
void callChangingSlot(const char *name)
{
    if (const QWidget *editor = focusedEditor(); editor && !editor->property("readOnly").toBool())
        callSlot(name);
}

} // namespace

void SendUndo()
{
    callChangingSlot("undo");
}

void SendCut()
{
    callChangingSlot("cut");
}

void SendCopy()
{
    callSlot("copy");
}

void SendPaste()
{
    callChangingSlot("paste");
}

void SendSelectAll()
{
    callSlot("selectAll");
}
