#pragma once

#include "Engine/Base/OpenFile.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine::Catalogue
{
/// Like `FileFormat`, for files that may be too large to be read whole: an asset can hold its file and read on in it.
struct OpenFileFormat
{
    using Parser = std::function<FileFormat::Maker(std::shared_ptr<const OpenFile> file)>;

    /// `parse` may run on a worker and so touches no object.
    OpenFileFormat(std::string extension, Parser parse);
};
}
