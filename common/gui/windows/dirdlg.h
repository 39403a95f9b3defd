#pragma once

#include <QString>

class QWidget;

// Shows `Lib_DirDlg`, for sGetDialogDirectory().
QString runFolderChooser(const QString &prompt, const QString &start, QWidget *parent);
