#pragma once

#include "tarnel/database/mediarepository.h"

#include <QStringList>
#include <functional>

class QCheckBox;
class QComboBox;
class QLineEdit;

namespace tarnel
{

class SoundOptions;

// Which control shows which field of a media element. Said once, it serves both ways.
class FieldBindings
{
public:
    using Field = QString MediaElement::*;
    using FileField = QString ReferenceFichier::*;

    // A value that the box cannot hold (too long, outside its mask) is kept until the user changes the box.
    void bind(QLineEdit *box, Field field);
    // Without typing, a value that is none of the entries selects none.
    void bind(QComboBox *box, Field field, const QStringList &entries);
    void bindMeasure(QLineEdit *number, QComboBox *unit, Field field, const QStringList &units);
    void bindSonorise(QCheckBox *box);
    void bindSound(SoundOptions *options);
    // Shown, never read: the base takes these from the file.
    void bindFileFact(QLineEdit *box, FileField field);

    void display(const MediaElement &element);
    // Fields without a control stay as they are.
    void read(MediaElement &element) const;

private:
    struct Binding {
        std::function<void(const MediaElement &)> display;
        std::function<void(MediaElement &)> read;
    };
    std::vector<Binding> m_bindings;
};

} // namespace tarnel
