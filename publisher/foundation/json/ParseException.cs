using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <summary>Thrown when JSON text is malformed.</summary>
/// <param name="lastToken">The text of the token where parsing failed.</param>
public class ParseException(string message, TextLocation location, string lastToken) : Exception(message)
{
    public TextLocation Location { get; } = location;

    public string LastToken { get; } = lastToken;
}

/// <summary>A position in JSON text. Lines and columns are zero-based.</summary>
/// <param name="Context">The text around the position, with the position marked by "^".</param>
public sealed record TextLocation(string Text, int Position, int Column, int Line, string Context)
{
    public static TextLocation Create(string str, int offset, int position, int contextSize)
    {
        var precedingText = str.AsSpan(offset, position - offset);
        var contextStart = Math.Max(position - contextSize, offset);
        var contextEnd = Math.Min(position + contextSize, str.Length);
        var context = str[contextStart..contextEnd];
        if (position < contextEnd)
        {
            context = context.Insert(position - contextStart, "^");
        }

        var column = precedingText.Length - precedingText.LastIndexOf('\n') - 1;
        var line = precedingText.Count('\n');
        var singleLineContext = context.Replace('\n', ' ').Replace('\t', ' ');
        return new TextLocation(str, position, column, line, singleLineContext);
    }

    /// <summary>Returns the position as "(column,line)", followed by the context.</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"({Column},{Line}) {Context}");
}
