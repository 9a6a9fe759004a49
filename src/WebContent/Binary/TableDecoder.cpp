#include "Engine/Base/Format.h"
#include "WebContent/Binary/Compression.h"
#include "WebContent/Binary/MessagePackReader.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/ContentValues.h"

#include <cstring>

namespace Game
{
using namespace Engine;

namespace
{
template <class T>
void Store(void* field, const T& value)
{
    std::memcpy(field, &value, sizeof value);
}

ContentDate ReadDate(MessagePackReader& reader)
{
    constexpr int SecondsBits = 34;
    constexpr uint64_t NanosecondsKept = 100;

    const auto [type, data] = reader.ReadExtension();
    if (type != PackCode::TimestampExtension || (data.size() != 4 && data.size() != 8 && data.size() != 12))
        reader.Fail("a timestamp to end here");

    MessagePackReader numbers(data);
    uint64_t nanoseconds = data.size() == 12 ? numbers.TakeNumber(4) : 0;
    uint64_t seconds = numbers.TakeNumber(numbers.Remaining());
    if (data.size() == 8)
    {
        nanoseconds = seconds >> SecondsBits;
        seconds &= (uint64_t{1} << SecondsBits) - 1;
    }
    return {static_cast<int64_t>(seconds), static_cast<int32_t>(nanoseconds - nanoseconds % NanosecondsKept)};
}

/// Files usually list fields in the order of their description, so the search starts at `likely` and wraps around.
const FieldDesc* FindFieldFrom(const FieldDesc* likely, const RecordDesc& desc, std::string_view name)
{
    for (size_t tried = 0; tried < desc.Fields.size(); ++tried, ++likely)
    {
        if (likely == desc.Fields.end())
            likely = desc.Fields.begin();
        if (likely->Name() == name)
            return likely;
    }
    return nullptr;
}
}

/// Reads any content file by the description of its records. Only descriptions make it recurse, never the input.
class TableDecoder
{
public:
    TableDecoder(const ContentFile& file, Compression::Expanded bytes) : _file(file), _reader(bytes.View())
    {
        _table._name = file.Name;
        _table._recordSize = file.Type->Size;
        _table._bytes = std::move(bytes.Bytes);
    }

    ContentTable Decode()
    {
        try
        {
            if (_file.Shape == TableShape::Settings)
                ReadRow();
            else
                ReadRows();
        }
        catch (const ContentError& error)
        {
            throw ContentError(Format("record {0}{1}{2}: {3}", _table._count + 1, _field ? ", " : "",
                                      _field ? _field->Name() : "", error.what()));
        }
        return std::move(_table);
    }

private:
    void ReadRows()
    {
        // A record takes about as many bytes in its file as in memory. A false count reserves little more than that.
        constexpr size_t GrowthBelieved = 2;
        const size_t count = _reader.ReadMapCount();
        const size_t believed = std::min(count, GrowthBelieved * _reader.Remaining() / _table._recordSize);
        _table._records.resize(believed * _table._recordSize);
        _table._index.Reserve(believed);

        // A nil entry takes its key and has no record under it.
        KeyIndex withoutRecord;
        for (size_t entry = 0; entry < count; ++entry)
        {
            const ContentKey key = ReadKey();
            const bool isNil = _reader.TakeNil();
            KeyIndex& own = isNil ? withoutRecord : _table._index;
            const KeyIndex& other = isNil ? _table._index : withoutRecord;
            const size_t number = own.Count();
            if (own.Add(key) != number || other.Find(key) != KeyIndex::None)
                throw ContentError(Format("the key {0} is repeated", key.ToText()));
            if (!isNil)
                ReadRow();
        }
    }

    ContentKey ReadKey()
    {
        if (_file.Shape == TableShape::ById)
            return _reader.ReadInt32();
        const std::string_view code = _reader.ReadText();
        if (!code.data())
            throw ContentError("a key must not be nil");
        return code;
    }

    void ReadRow()
    {
        const size_t needed = (_table._count + 1) * _table._recordSize;
        if (_table._records.size() < needed)
            _table._records.resize(needed);
        ReadRecord(*_file.Type->Record, _table.RecordAt(_table._count));
        ++_table._count;
    }

    void ReadRecord(const RecordDesc& desc, void* record)
    {
        const FieldDesc* likely = desc.Fields.begin();
        for (size_t left = _reader.ReadMapCount(); left > 0; --left)
        {
            const FieldDesc* field = FindFieldFrom(likely, desc, _reader.ReadText());
            if (!field)
            {
                _reader.Skip();
                continue;
            }
            _field = field;
            ReadValue(*field->Type, field->In(record));
            _field = nullptr;
            likely = field + 1;
        }
    }

    void ReadValue(const ValueType& type, void* value)
    {
        if (type.Kind == ValueKind::Integer)
            Store(value, _reader.ReadInt32());
        else if (&type == &TypeOf<ContentText>)
            Store(value, ContentText(_reader.ReadText()));
        else if (type.Kind == ValueKind::Float)
            Store(value, _reader.ReadFloat());
        else if (type.Kind == ValueKind::Bool)
            Store(value, _reader.ReadBool());
        else if (type.Kind == ValueKind::List)
            Store(value, ReadList(*type.Item));
        else if (&type == &TypeOf<ContentDate>)
            Store(value, ReadDate(_reader));
        else if (!_reader.TakeNil())
            ReadRecord(*type.Record, value);
    }

    /// The start and the number of the items, which is how a list of any item type is laid out.
    std::span<const std::byte> ReadList(const ValueType& item)
    {
        if (_reader.TakeNil())
            return {};
        const size_t count = _reader.ReadArrayCount();
        std::byte* items = _table._lists.emplace_back(std::make_unique<std::byte[]>(count * item.Size)).get();
        for (size_t i = 0; i < count; ++i)
            ReadValue(item, items + i * item.Size);
        return {items, count};
    }

    const ContentFile& _file;
    MessagePackReader _reader;
    ContentTable _table;
    /// The field being read, for error texts.
    const FieldDesc* _field = nullptr;
};

ContentTable ContentTable::Decode(const ContentFile& file, std::string_view bytes)
{
    try
    {
        return TableDecoder(file, Compression::Expand(bytes)).Decode();
    }
    catch (const ContentError& error)
    {
        throw ContentError(Format("{0}: {1}", file.FileName(), error.what()));
    }
}
}
