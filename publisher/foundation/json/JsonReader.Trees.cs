namespace Quenza.Core.JsonUtil;

/// <content>Reads complete values. Text that is nested too deeply is rejected, because it would overflow the stack.</content>
public partial class JsonReader
{
    /// <summary>Reads any value: null, a boolean, a string, a double, a dictionary or a list.</summary>
    public object? ReadObject()
    {
        var token = Next();
        switch (token)
        {
            case JsonToken.Null:
                ReadLiteral("null", typeName: "null");
                return null;
            case JsonToken.True or JsonToken.False:
                return ParseBool(token);
            case JsonToken.Text:
                return ParseString().ToString();
            case JsonToken.Number:
                return ParseDouble();
            case JsonToken.ObjectBegin:
                // ReadDictionary and ReadList expect to read the opening bracket themselves.
                _position = _tokenPosition;
                return ReadDictionary();
            case JsonToken.ArrayBegin:
                _position = _tokenPosition;
                return ReadList();
            default:
                throw CreateParseError($"Unexpected token: {token}");
        }
    }

    /// <summary>
    /// Reads an object as a dictionary. If a key occurs several times, its last value is used. Returns null for JSON null.
    /// </summary>
    public Dictionary<string, object?>? ReadDictionary()
    {
        if (!ReadObjectStart())
        {
            return null;
        }

        IncreaseDepth();
        var members = new Dictionary<string, object?>();
        while (ReadKey() is { } key)
        {
            members[key.ToString()] = ReadObject();
        }

        _depth--;
        return members;
    }

    public List<object?>? ReadList()
    {
        if (!ReadArrayStart())
        {
            return null;
        }

        IncreaseDepth();
        var elements = new List<object?>();
        for (var hasMore = ReadArrayInitial(); hasMore; hasMore = ReadArrayNext())
        {
            elements.Add(ReadObject());
        }

        _depth--;
        return elements;
    }

    /// <summary>Reads a value of any kind and returns its JSON text unchanged.</summary>
    public string ReadSerialized()
    {
        var start = _position;
        IgnoreObject();
        return _json[start.._position].Trim();
    }

    /// <summary>Skips one value of any kind.</summary>
    public void IgnoreObject()
    {
        var token = Next();
        switch (token)
        {
            case JsonToken.Null:
                ReadLiteral("null", typeName: "null");
                break;
            case JsonToken.True or JsonToken.False:
                ParseBool(token);
                break;
            case JsonToken.Text:
                ParseString();
                break;
            case JsonToken.Number:
                ParseDouble();
                break;
            case JsonToken.ObjectBegin:
                IncreaseDepth();
                while (ReadKey() != null)
                {
                    IgnoreObject();
                }

                _depth--;
                break;
            case JsonToken.ArrayBegin:
                IncreaseDepth();
                for (var hasMore = ReadArrayInitial(); hasMore; hasMore = ReadArrayNext())
                {
                    IgnoreObject();
                }

                _depth--;
                break;
            default:
                throw CreateParseError($"Unexpected token: {token}");
        }
    }

    private void IncreaseDepth()
    {
        _depth++;
        if (_depth > MaxDepth)
        {
            throw CreateParseError($"Nested deeper than {MaxDepth} levels");
        }
    }
}

/// <summary>Reads lists and dictionaries, using a given parser for their elements.</summary>
public static class JsonReaderUtils
{
    /// <summary>Reads an array. Returns null for JSON null.</summary>
    public static List<T>? ParseList<T>(JsonReader reader, Func<JsonReader, T> parser)
    {
        if (!reader.ReadArrayStart())
        {
            return null;
        }

        var elements = new List<T>();
        for (var hasMore = reader.ReadArrayInitial(); hasMore; hasMore = reader.ReadArrayNext())
        {
            elements.Add(parser(reader));
        }

        return elements;
    }

    /// <summary>Reads an object. Returns null for JSON null.</summary>
    public static Dictionary<string, T>? ParseDictionary<T>(JsonReader reader, Func<JsonReader, T> parser)
    {
        if (!reader.ReadObjectStart())
        {
            return null;
        }

        var members = new Dictionary<string, T>();
        while (reader.ReadKey() is { } key)
        {
            members[key.ToString()] = parser(reader);
        }

        return members;
    }
}
