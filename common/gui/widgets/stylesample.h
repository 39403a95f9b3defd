#pragma once

class QLabel;
struct TextStyle;

// Makes a label a sample of a style, on white paper.
void showInStyle(QLabel &sample, const TextStyle &style);
