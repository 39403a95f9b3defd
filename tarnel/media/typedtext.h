#pragma once

#include <QObject>

class QLineEdit;

namespace tarnel
{

// Whether the text of a field is the user's. The same text typed anew is; one from which a stray letter was
// taken back, or in which all was undone, is not.
class TypedText : public QObject
{
public:
    explicit TypedText(QLineEdit *field);

    void restart(); // with the text as it stands
    bool isTyped() const;

private:
    void follow(const QString &text);

    QLineEdit *m_field;
    QString m_first, m_last;
    bool m_isReplaced = false;
};

} // namespace tarnel
