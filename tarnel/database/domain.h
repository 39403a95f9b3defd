#pragma once

namespace tarnel
{

// What a Document is made of. The values are the numbers of the tabs of its window.
enum class Domain { Zozi, Bibliographie, Glossaire, Image, Son, Film, Fichier };

constexpr int domainCount = 7;

constexpr bool isMedia(Domain domain)
{
    return domain >= Domain::Image;
}

} // namespace tarnel
