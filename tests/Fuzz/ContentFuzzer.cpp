// Feeds the table decoder and the catalog reader. The first byte of an input picks the file, the rest is the file.

#include "Engine/Base/Files.h"
#include "Engine/Base/Records.h"
#include "WebContent/Binary/Compression.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/WebContentCatalog.h"
#include "WebContent/WebContentStorage.h"

#include <sanitizer/allocator_interface.h>

#include <cstdlib>

using namespace Engine;
using namespace Game;

namespace
{
/// The worst is a list of nils, each of which stands for a whole nested record.
constexpr size_t MaxBytesPerPlainByte = 32;
constexpr size_t MaxBytesForAnyInput = 4096;

thread_local size_t allocationLimit = SIZE_MAX;

void CheckAllocation(const volatile void*, size_t size)
{
    if (size > allocationLimit)
        std::abort();
}

/// Writes every packed file, as it is and expanded, since few mutations of compressed bytes still expand.
void WriteSeeds(const IWebContentStorage& set, const std::string& corpus)
{
    const auto files = ContentSchema::Files();
    for (size_t number = 0; number <= files.size(); ++number)
    {
        const std::string name =
            number < files.size() ? files[number].FileName() : std::string(WebContentConsts::CatalogFile);
        const std::string packed = set.LoadBytes(name).value();
        const std::string choice(1, static_cast<char>(number));
        Files::Write(corpus + "/packed-" + name, choice + packed);
        Files::Write(corpus + "/plain-" + name, choice + std::string(Compression::Expand(packed).View()));
    }
}

void DecodeAndRead(const ContentFile& file, std::string_view bytes)
{
    const ContentTable table = ContentTable::Decode(file, bytes);
    allocationLimit = SIZE_MAX;
    for (size_t row = 0; row < table.size(); ++row)
    {
        Records::Write(*file.Type, table.RecordAt(row));
        if (file.Shape != TableShape::Settings && table.FindRecord(table.KeyAt(row)) != table.RecordAt(row))
            std::abort();
    }
}
}

extern "C" int LLVMFuzzerInitialize(int*, char*** arguments)
{
    if (const char* set = std::getenv("SEED_SET"))
        WriteSeeds(FolderWebContentStorage(set), (*arguments)[1]);
    __sanitizer_install_malloc_and_free_hooks(CheckAllocation, [](const volatile void*) {});
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (size == 0)
        return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
    allocationLimit = MaxBytesForAnyInput + size * Compression::MaxExpansion * MaxBytesPerPlainByte;
    try
    {
        if (data[0] < ContentSchema::Files().size())
            DecodeAndRead(ContentSchema::Files()[data[0]], bytes);
        else
            WebContentCatalog::Decode(bytes);
    }
    catch (const ContentError&)
    {
    }
    allocationLimit = SIZE_MAX;
    return 0;
}
