#pragma once

#include "common/core/outcome.h"
#include "common/documents/bibliography/modeles.h"

#include <QDialog>
#include <memory>

class ModeleTexte;
class QListWidget;

namespace Ui
{
class ModeleBiblio;
}

// The editor of the reference models. Each program derives its own, which says where the models are kept and
// what it refuses, and ends its constructor with showModele().
class ModeleBiblio : public QDialog
{
    Q_OBJECT

public:
    ~ModeleBiblio() override;

    void showModele(const QString &name);

signals:
    void modelesChanged();

protected:
    ModeleBiblio(const QStringList &itemTags, int maxLength);

    virtual const ModelesReference &modeles() const = 0;
    // The reason of a failure is a whole message.
    virtual Outcome store(const QString &name, const QString &text) = 0;
    virtual Outcome rename(const QString &from, const QString &to) = 0;
    virtual Outcome remove(const QString &name) = 0;

    // Each of these tells the user why not.
    virtual bool acceptsNewText() { return true; }
    virtual bool acceptsNewName(const QString &name) = 0;
    virtual bool acceptsRenaming(const QString &name) = 0;
    virtual bool mayDropTypedText() = 0;

    static QString alreadyThere(const QString &name);
    const QString &current() const { return m_current; }
    QString typedText() const;
    bool isTyped() const;
    bool mayReplaceText();
    bool saveText();

private:
    ModeleTexte &editor() const;
    void offerTags(QListWidget *list, const QStringList &tags);
    void listModeles();
    void modeleChosen();
    bool isLengthAllowed();
    bool isDone(const Outcome &change);
    void saveTextAs();
    void renameModele();
    void removeModele();

    std::unique_ptr<Ui::ModeleBiblio> m_ui;
    const int m_maxLength;
    QString m_current;
};
