#pragma once

#include <optional>
#include <string_view>

// Where the characters of a group go.
enum class RtfDestination {
    Text,
    Skip, // nothing in it counts
    Shell, // its own characters do not count, but groups in it may
    Fonts,
    Colors,
    Styles,
    Lists,
    LevelText, // the pattern of a list's labels
    BeforeNumber,
    AfterNumber,
    Information,
    InformationField,
    Instruction, // of a field
    Label,
    Aside,
    ShapeProperty, // its name
    Picture,
};

// The destination that a control word opens.
std::optional<RtfDestination> destinationOf(std::string_view word);
bool isInformationField(std::string_view word);
// The character that a control word or symbol stands for.
std::optional<char16_t> characterOf(std::string_view word);
