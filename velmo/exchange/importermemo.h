#pragma once

namespace velmo
{

class Session;

// A text with numbered headings, or a word processor's document, becomes a new memo.
void showMemoImport(Session &session);

} // namespace velmo
