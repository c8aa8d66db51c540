using System.Globalization;

namespace Nexo;

internal enum TagKind
{
    None,
    Color,
    Size,
    Bold,
    Link,
    Sprite,
    LineBreak,
}

/// <summary>A tag in rich text.</summary>
/// <param name="Length">The length of the tag, including the angle brackets.</param>
/// <param name="Value">The position of the value in the text.</param>
internal readonly record struct Tag(TagKind Kind, bool IsEnd, int Length, Range Value, Color Color, float Number)
{
    private const int MaxLength = 200;

    /// <summary>Reads the tag at a position. Returns false if there is no supported tag. The text is then displayed unchanged.</summary>
    public static bool TryRead(string text, int start, out Tag tag)
    {
        tag = default;
        var rest = text.AsSpan(start, Math.Min(MaxLength, text.Length - start));
        var length = rest.IndexOf('>') + 1;

        // The shortest tag is "<b>".
        if (length < 3)
        {
            return false;
        }

        var isEnd = rest[1] == '/';
        var content = rest[(isEnd ? 2 : 1)..(length - 1)];
        var nameLength = content.IndexOfAny(' ', '=');
        var hasAttributes = nameLength >= 0;
        var name = hasAttributes ? content[..nameLength] : content;
        var kind = GetKind(name);
        if (kind == TagKind.None || (isEnd && hasAttributes))
        {
            return false;
        }

        var value = hasAttributes ? GetValue(content[nameLength..]) : [];

        // The name of the tag can contain the same text as the value, so the search starts at the end.
        var valueStart = value.IsEmpty ? 0 : start + rest[..length].LastIndexOf(value);
        tag = new Tag(kind, isEnd, length, valueStart..(valueStart + value.Length), Color: Color.White, Number: 0);
        if (isEnd)
        {
            var hasEndTag = kind is not (TagKind.Sprite or TagKind.LineBreak);
            return hasEndTag;
        }

        return tag.TryReadValue(value, out tag);
    }

    private static TagKind GetKind(ReadOnlySpan<char> name) => name.Length > 6 ? TagKind.None : name switch
    {
        _ when Is(name, "color") => TagKind.Color,
        _ when Is(name, "size") => TagKind.Size,
        _ when Is(name, "b") => TagKind.Bold,
        _ when Is(name, "link") => TagKind.Link,
        _ when Is(name, "sprite") => TagKind.Sprite,
        _ when Is(name, "br") => TagKind.LineBreak,
        _ => TagKind.None,
    };

    private static bool Is(ReadOnlySpan<char> name, string expected) => name.Equals(expected, StringComparison.OrdinalIgnoreCase);

    /// <summary>Returns the text after the equals sign, without quotes.</summary>
    private static ReadOnlySpan<char> GetValue(ReadOnlySpan<char> attributes)
    {
        var valueStart = attributes.IndexOf('=') + 1;
        return attributes[valueStart..].Trim(" \"'");
    }

    private bool TryReadValue(ReadOnlySpan<char> value, out Tag tag)
    {
        tag = this;
        switch (Kind)
        {
            case TagKind.Color:
                var isColor = Color.TryParse(value, out var color);
                tag = this with { Color = color };
                return isColor;
            case TagKind.Size:
                var isNumber = float.TryParse(value, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var size);
                tag = this with { Number = size };
                return isNumber && size is >= 1 and <= 1000;
            // Callers read the value from the text, at the position that is stored in the tag.
            case TagKind.Link or TagKind.Sprite:
                return !value.IsEmpty;
            default:
                return value.IsEmpty;
        }
    }
}
