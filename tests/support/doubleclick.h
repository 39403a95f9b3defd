#pragma once

#include "common/core/text.h"

#include <QTest>
#include <QTextCursor>

// Double-clicks with the mouse in the middle of a piece of an editor's text, as a user does.
template <class Editor> void doubleClickOn(Editor &editor, const QString &piece)
{
    const qsizetype start = editorText(*editor.document()).indexOf(piece);
    QVERIFY2(start >= 0, qPrintable("not in the text: " + piece));
    QTextCursor cursor(editor.document());
    cursor.setPosition(int(start + piece.size() / 2));
    const QPoint place = editor.cursorRect(cursor).center() + QPoint(1, 0);
    QTest::mouseClick(editor.viewport(), Qt::LeftButton, {}, place);
    QTest::mouseDClick(editor.viewport(), Qt::LeftButton, {}, place);
    QTest::mouseRelease(editor.viewport(), Qt::LeftButton, {}, place);
    QCoreApplication::processEvents();
}
