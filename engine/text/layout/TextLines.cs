using System.Numerics;

namespace Nexo;

/// <summary>A line of wrapped text, as a range of items.</summary>
/// <param name="FirstIndex">The index of the first item.</param>
/// <param name="Count">The number of items, without the spaces at the end.</param>
/// <param name="Width">The distance from the left edge of the first glyph to the right edge of the last glyph.</param>
/// <param name="RelativeSize">The largest relative font size in the line.</param>
internal readonly record struct TextLine(int FirstIndex, int Count, float Width, float RelativeSize);

/// <summary>Wraps text into lines. Lengths are relative to the font size of the text.</summary>
internal sealed class TextLines
{
    /// <summary>The distance between two baselines, relative to the font size.</summary>
    public const float LineHeight = 1.2f;

    /// <summary>
    /// The distance from the top of a line to its baseline, relative to the font size. The value centres capital letters vertically.
    /// </summary>
    public const float Ascent = 0.96f;

    /// <summary>
    /// The factor by which a line may exceed the available width. It ensures that text always fits the width that was measured for it.
    /// </summary>
    private const float WidthTolerance = 1.001f;

    private TextLine[] _lines = new TextLine[4];

    public int Count { get; private set; }

    public ref readonly TextLine this[int index] => ref _lines[index];

    public float Width { get; private set; }

    public float Height { get; private set; }

    /// <summary>Whether at least one word is wider than a line and had to be split.</summary>
    public bool HasSplitWord { get; private set; }

    public void Wrap(TextContent content, float width)
    {
        Count = 0;
        Width = 0;
        Height = 0;
        HasSplitWord = false;
        var lineStart = 0;
        while (true)
        {
            var lineEnd = FindLineEnd(content, lineStart, width * WidthTolerance);
            AddLine(content, lineStart, lineEnd);
            if (lineEnd == content.Count)
            {
                return;
            }

            // A line break belongs to neither of the two lines.
            lineStart = content[lineEnd].IsLineBreak ? lineEnd + 1 : lineEnd;
        }
    }

    /// <summary>Returns the left end of a line's baseline, in the coordinates of the placement's area.</summary>
    public Vector2 GetOrigin(int lineIndex, in TextPlacement placement)
    {
        var area = placement.Area;
        var fontSize = placement.FontSize;
        var x = placement.HorizontalAlignment switch
        {
            TextAlignment.Left => area.X,
            TextAlignment.Right => area.Right - (_lines[lineIndex].Width * fontSize),
            _ => area.Center.X - (_lines[lineIndex].Width * fontSize / 2),
        };
        var top = placement.VerticalAlignment switch
        {
            VerticalAlignment.Top => area.Top,
            VerticalAlignment.Bottom => area.Y + (Height * fontSize),
            _ => area.Center.Y + (Height * fontSize / 2),
        };

        var distanceFromTop = _lines[lineIndex].RelativeSize * Ascent;
        for (var i = 0; i < lineIndex; i++)
        {
            distanceFromTop += _lines[i].RelativeSize * LineHeight;
        }

        return new Vector2(x, top - (distanceFromTop * fontSize));
    }

    /// <summary>
    /// Returns the index of the item at which a line ends: a line break, the start of the word that no longer fits, or the end of the text.
    /// A word that is wider than a line is split.
    /// </summary>
    private int FindLineEnd(TextContent content, int lineStart, float width)
    {
        var position = 0f;
        var lastBreak = lineStart;
        for (var i = lineStart; i < content.Count; i++)
        {
            ref readonly var item = ref content[i];
            if (item.IsLineBreak)
            {
                return i;
            }

            position += item.GetAdvanceFromPrevious(isFirstInLine: i == lineStart);
            if (item.CanStartLine)
            {
                lastBreak = i;
            }

            var fits = item.IsSpace || position + item.Right <= width;
            if (fits)
            {
                continue;
            }

            var canBreakBefore = lastBreak > lineStart;
            HasSplitWord |= !canBreakBefore;

            // Each line has at least one item, even if that item does not fit.
            if (i > lineStart)
            {
                return canBreakBefore ? lastBreak : i;
            }
        }

        return content.Count;
    }

    private void AddLine(TextContent content, int lineStart, int lineEnd)
    {
        var size = lineStart < lineEnd ? 0 : GetSizeOfEmptyLine(content, lineEnd);
        for (var i = lineStart; i < lineEnd; i++)
        {
            size = Math.Max(size, content[i].RelativeSize);
        }

        // Spaces at the end of a line are invisible and do not count towards its width.
        var visibleEnd = lineEnd;
        while (visibleEnd > lineStart && content[visibleEnd - 1].IsSpace)
        {
            visibleEnd--;
        }

        // The edges of a glyph are relative to its own origin, so the distances between the origins are added.
        var width = lineStart < visibleEnd ? content[visibleEnd - 1].Right - content[lineStart].Left : 0;
        for (var i = lineStart + 1; i < visibleEnd; i++)
        {
            width += content[i].DistanceFromPrevious;
        }

        if (Count == _lines.Length)
        {
            Array.Resize(ref _lines, Count * 2);
        }

        _lines[Count] = new TextLine(lineStart, visibleEnd - lineStart, width, size);
        Count++;
        Width = Math.Max(Width, width);
        Height += size * LineHeight;
    }

    private static float GetSizeOfEmptyLine(TextContent content, int index) =>
        content.Count == 0 ? 1 : content[Math.Min(index, content.Count - 1)].RelativeSize;
}
