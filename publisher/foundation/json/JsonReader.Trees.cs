namespace Quenza.Core.JsonUtil;

/// <summary>Whole values. Deeply nested text is refused: it would use up the stack.</summary>
public partial class JsonReader
{
    /// <summary>Any value: null, a flag, a text, a double, a dictionary or a list.</summary>
    public object? ReadObject()
    {
        var token = Next();
        switch (token)
        {
            case JsonToken.Null:
                IsNull(token);
                return null;
            case JsonToken.True or JsonToken.False:
                return ParseBool(token);
            case JsonToken.Text:
                return ParseString().ToString();
            case JsonToken.Number:
                return ParseDouble();
            case JsonToken.ObjectBegin:
                _position = _tokenPosition;
                return ReadDictionary();
            case JsonToken.ArrayBegin:
                _position = _tokenPosition;
                return ReadList();
            default:
                throw Failure($"Unexpected token: {token}");
        }
    }

    /// <summary>An object's members in order, the last of repeated ones; none for null.</summary>
    public Dictionary<string, object?>? ReadDictionary()
    {
        if (!ReadObjectStart())
        {
            return null;
        }

        Enter();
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

        Enter();
        var elements = new List<object?>();
        for (var hasMore = ReadArrayInitial(); hasMore; hasMore = ReadArrayNext())
        {
            elements.Add(ReadObject());
        }

        _depth--;
        return elements;
    }

    /// <summary>The text of one value of any kind, as it stands there.</summary>
    public string ReadSerialized()
    {
        var start = _position;
        IgnoreObject();
        return _string[start.._position].Trim();
    }

    /// <summary>Skips one value of any kind.</summary>
    public void IgnoreObject()
    {
        var token = Next();
        switch (token)
        {
            case JsonToken.Null:
                IsNull(token);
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
                Enter();
                while (ReadKey() != null)
                {
                    IgnoreObject();
                }

                _depth--;
                break;
            case JsonToken.ArrayBegin:
                Enter();
                for (var hasMore = ReadArrayInitial(); hasMore; hasMore = ReadArrayNext())
                {
                    IgnoreObject();
                }

                _depth--;
                break;
            default:
                throw Failure($"Unexpected token: {token}");
        }
    }

    private void Enter()
    {
        if (++_depth > MaxDepth)
        {
            throw Failure($"Nested deeper than {MaxDepth} levels");
        }
    }
}

/// <summary>Reads lists and dictionaries whose elements have a parser of their own.</summary>
public static class JsonReaderUtils
{
    /// <summary>None for null.</summary>
    public static List<T>? ParseList<T>(JsonReader reader, Func<JsonReader, T> parser)
    {
        if (!reader.ReadArrayStart())
        {
            return null;
        }

        var list = new List<T>();
        for (var hasMore = reader.ReadArrayInitial(); hasMore; hasMore = reader.ReadArrayNext())
        {
            list.Add(parser(reader));
        }

        return list;
    }

    /// <summary>None for null.</summary>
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
