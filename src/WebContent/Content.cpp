#include "WebContent/Content.h"

#include "Engine/Base/Format.h"
#include "Engine/Tasks/Waits.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"

#include <cstring>
#include <numeric>

namespace Game
{
using namespace Engine;

namespace
{
using Children = std::span<const void* const>;

ContentKey KeyOf(const FieldDesc& field, const void* record)
{
    return ContentSchema::KeyIn(*field.Type, field.In(record));
}

const IWebContentStorage& SourceOf(const ContentFile& file, const ContentSources& sources)
{
    const auto source = sources.find(file.Key);
    if (source == sources.end() || !source->second)
        throw ContentError(Format("{0}: no storage holds it", file.FileName()));
    return *source->second;
}

void RequireOnePerLanguage(const ContentFile& file, const FieldDesc& languageField, const ContentKey& parent,
                           Children translations)
{
    const auto language = [&](const void* record) {
        return *static_cast<const ContentText*>(languageField.In(record));
    };
    for (auto next = translations.begin(); next != translations.end(); ++next)
    {
        const ContentText code = language(*next);
        if (!code.HasValue())
            throw ContentError(Format("{0}: a translation of {1} has no language", file.FileName(), parent.ToText()));
        if (std::any_of(translations.begin(), next, [&](const void* other) { return language(other) == code; }))
            throw ContentError(Format("{0}: {1} is translated twice into {2}", file.FileName(), parent.ToText(), code));
    }
}

/// Children name their parent's own field. That equals the parent's key in the table in any sound file, and then the
/// table's index serves; otherwise the fields, which may even repeat, get an index of their own.
class ParentKeys
{
public:
    ParentKeys(const ContentTable& parents, const FieldDesc& keyField) : _tableIndex(parents.Index())
    {
        size_t agreeing = 0;
        while (agreeing < parents.size() && KeyOf(keyField, parents.RecordAt(agreeing)) == parents.KeyAt(agreeing))
            ++agreeing;
        for (size_t row = 0; agreeing < parents.size() && row < parents.size(); ++row)
            _ownNumbers.push_back(_ownIndex.Add(KeyOf(keyField, parents.RecordAt(row))));
    }

    const KeyIndex& Index() const { return _ownNumbers.empty() ? _tableIndex : _ownIndex; }
    uint32_t NumberOf(size_t row) const { return _ownNumbers.empty() ? static_cast<uint32_t>(row) : _ownNumbers[row]; }

private:
    const KeyIndex& _tableIndex;
    KeyIndex _ownIndex;
    std::vector<uint32_t> _ownNumbers;
};

/// The records of a child table, sorted once by their parent. A counting sort keeps the order of the file.
class ChildGroups
{
public:
    ChildGroups(const KeyIndex& parents, const ContentTable& children, const FieldDesc& parentField)
        : _starts(parents.Count() + 1)
    {
        std::vector<uint32_t> groups(children.size());
        for (size_t row = 0; row < children.size(); ++row)
        {
            groups[row] = parents.Find(KeyOf(parentField, children.RecordAt(row)));
            if (groups[row] != KeyIndex::None)
                ++_starts[groups[row]];
        }
        // Each start is its group's end at first, and moves to the front as the group is filled backwards.
        std::partial_sum(_starts.begin(), _starts.end(), _starts.begin());
        _sorted.resize(_starts.back());
        for (size_t row = children.size(); row-- > 0;)
            if (groups[row] != KeyIndex::None)
                _sorted[--_starts[groups[row]]] = children.RecordAt(row);
    }

    Children Of(uint32_t group) const { return {_sorted.data() + _starts[group], _sorted.data() + _starts[group + 1]}; }
    /// The memory that the groups view.
    std::vector<const void*> Release() { return std::move(_sorted); }

private:
    std::vector<uint32_t> _starts;
    std::vector<const void*> _sorted;
};
}

Content::Content() = default;
Content::~Content() = default;

std::unique_ptr<Content> Content::LoadShipped()
{
    auto content = std::make_unique<Content>();
    content->Load(EmbeddedWebContentStorage());
    return content;
}

void Content::Load(const IWebContentStorage& storage)
{
    Clear();
    for (const ContentFile& file : ContentSchema::Files())
        Read(file, storage);
    Bind();
}

Task<> Content::DeserializeFromBinary(ContentSources fileSources)
{
    // A few milliseconds of work, so the loading screen keeps drawing.
    constexpr size_t BytesPerFrame = 256 << 10;

    Clear();
    size_t bytesThisFrame = 0;
    for (const ContentFile& file : ContentSchema::Files())
    {
        bytesThisFrame += Read(file, SourceOf(file, fileSources));
        if (bytesThisFrame >= BytesPerFrame)
        {
            bytesThisFrame = 0;
            co_await NextFrame();
        }
    }
    Bind();
}

void Content::Validate(const std::function<void(bool, const std::optional<std::string>&)>& callback) const
{
    const std::pair<const char*, const ContentTable&> required[] = {
        {"Bikes", Bikes},
        {"Districts", Districts},
        {"Garages", Garages},
        {"Languages", Languages},
        {"Phrases", Phrases},
        {"Goals", Goals},
        {"UiSettings", UiSettings},
        {"StuntMissionSettings", StuntMissionSettings},
        {"FollowMissonsSettings", FollowMissonsSettings},
    };
    for (const auto& [name, table] : required)
        if (table.empty())
            return callback(false, Format("Content validation failed. {0} data not found.", name));
    callback(true, std::nullopt);
}

const WebContent::Collectables* Content::GetCollectable(std::string_view collectableCode) const
{
    return Collectables.Find(collectableCode);
}

std::vector<const WebContent::Collectables*> Content::GetCollectablesInsideDistrict(std::string_view districtCode) const
{
    std::vector<const WebContent::Collectables*> inside;
    for (const WebContent::Collectables& collectable : Collectables)
    {
        const ContentText district = collectable.DistrictSecondaryKey;
        if (district == districtCode && district.HasValue() == ContentText(districtCode).HasValue())
            inside.push_back(&collectable);
    }
    return inside;
}

void Content::Clear()
{
    // All at once: a table that stayed from an earlier load would list children that are gone.
    for (const ContentFile& file : ContentSchema::Files())
        file.In(*this) = {};
    _childLists.clear();
}

size_t Content::Read(const ContentFile& file, const IWebContentStorage& storage)
{
    const std::optional<std::string> bytes = storage.LoadBytes(file.FileName());
    if (!bytes)
        throw ContentError(Format("{0}: the file is missing or unreadable", file.FileName()));
    file.In(*this) = ContentTable::Decode(file, *bytes);
    return bytes->size();
}

void Content::Bind()
{
    for (const ChildRelation& relation : ContentSchema::Relations())
        Bind(relation);
    for (const ContentFile& file : ContentSchema::Files())
    {
        ContentTable& table = file.In(*this);
        for (size_t row = 0; row < table.size(); ++row)
            static_cast<ContentRecord*>(table.RecordAt(row))->_content = this;
    }
}

void Content::Bind(const ChildRelation& relation)
{
    const ContentFile& parentFile = ContentSchema::FileOf(*relation.Parent);
    const ContentFile& childFile = ContentSchema::FileOf(*relation.Child);
    const FieldDesc* languageField = ContentSchema::FindField(*relation.Child, ContentSchema::LanguageField);
    ContentTable& parents = parentFile.In(*this);

    const ParentKeys parentKeys(parents, parentFile.KeyField());

    ChildGroups groups(parentKeys.Index(), childFile.In(*this),
                       *ContentSchema::FindField(*relation.Child, relation.ParentField));
    for (uint32_t group = 0; relation.IsTranslation && group < parentKeys.Index().Count(); ++group)
    {
        const ContentKey& parent = parentKeys.Index().KeyAt(group);
        if (parentFile.Shape == TableShape::ByCode && !parent.IsCode())
            throw ContentError(Format("{0}: a translated record has no code", parentFile.FileName()));
        RequireOnePerLanguage(childFile, *languageField, parent, groups.Of(group));
    }

    for (size_t row = 0; row < parents.size(); ++row)
    {
        const Children children = groups.Of(parentKeys.NumberOf(row));
        std::memcpy(static_cast<std::byte*>(parents.RecordAt(row)) + relation.Offset, &children, sizeof(Children));
    }
    _childLists.push_back(groups.Release());
}
}
