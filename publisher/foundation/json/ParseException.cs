using System.Globalization;

namespace Quenza.Core.JsonUtil;

/// <summary>A JSON text is malformed.</summary>
/// <param name="lastToken">The text of the token that was being read.</param>
public class ParseException(string message, TextLocation location, string lastToken) : Exception(message)
{
    public TextLocation Location { get; } = location;

    public string LastToken { get; } = lastToken;
}

/// <summary>A place in a text. Lines and columns count from 0.</summary>
/// <param name="Context">What stands around the place, which a "^" marks.</param>
public sealed record TextLocation(string Text, int Position, int Column, int Line, string Context)
{
    public static TextLocation Create(string str, int offset, int position, int contextSize)
    {
        var before = str.AsSpan(offset, position - offset);
        var start = Math.Max(position - contextSize, offset);
        var end = Math.Min(position + contextSize, str.Length);
        var context = str[start..end];
        if (position < end)
        {
            context = context.Insert(position - start, "^");
        }

        return new TextLocation(
            str, position, before.Length - before.LastIndexOf('\n') - 1, before.Count('\n'), context.Replace('\n', ' ').Replace('\t', ' '));
    }

    /// <summary>The column comes first.</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"({Column},{Line}) {Context}");
}
