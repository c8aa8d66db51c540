using System.Numerics;

namespace Nexo;

public enum TextAlignment
{
    Left,
    Center,
    Right,
}

public enum VerticalAlignment
{
    Top,
    Middle,
    Bottom,
}

/// <summary>Lays out and draws rich text, for labels in the user interface and in the world.</summary>
/// <remarks>
/// Supported tags are &lt;color=#rrggbb[aa]&gt;, &lt;size=n&gt;, &lt;b&gt; and &lt;link="id"&gt; with end tags, &lt;sprite name="coin"&gt;
/// and &lt;br&gt;. Everything else in angle brackets is displayed literally. Changed text is laid out when it is next measured or drawn.
/// Setting a property to its current value costs nothing.
/// </remarks>
public sealed class TextBlock
{
    private const int SearchSteps = 7;
    private readonly TextContent _content = new();
    private readonly TextLines _lines = new();
    private readonly TextQuads _quads = new();
    private bool _isParsed;
    private int _version;
    private float _wrappedWidth = float.NaN;
    private Fitting _lastFitting;
    private float _fittedSize;

    public string Text
    {
        get;
        set => SetField(ref field, value ?? "");
    }
    = "";

    /// <summary>The name of the font, or an empty string for the font of the game.</summary>
    public string Font
    {
        get;
        set => SetField(ref field, value ?? "");
    }
    = "";

    /// <summary>The font size, in the units of the area in which the text is drawn.</summary>
    public float Size
    {
        get;
        set => SetField(ref field, value);
    }
    = 40;

    /// <summary>Whether the whole text is bold.</summary>
    public bool IsBold
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>Whether to display tags literally, for example in text that the player has typed.</summary>
    public bool IsPlainText
    {
        get;
        set => SetField(ref field, value);
    }

    public Color Color { get; set; } = Color.White;

    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>The width of the outline in the same units as <see cref="Size"/>, or 0 for no outline.</summary>
    public float OutlineWidth { get; set; }

    public TextAlignment Alignment { get; set; } = TextAlignment.Center;

    public VerticalAlignment VerticalAlignment { get; set; } = VerticalAlignment.Middle;

    /// <summary>Whether to wrap lines at the width of the area.</summary>
    public bool Wraps { get; set; }

    /// <summary>Whether to give wrapped lines a similar length, to avoid a last line with a single word.</summary>
    public bool BalancesLines
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>
    /// Whether to use the largest font size that fits the area, between <see cref="MinSize"/> and <see cref="MaxSize"/>.
    /// </summary>
    /// <remarks>The outline and the sizes in tags are scaled as well.</remarks>
    public bool AdaptsFontSize { get; set; }

    public float MinSize { get; set; } = 14;

    public float MaxSize { get; set; } = 250;

    /// <summary>Returns the size of the text. If <see cref="Wraps"/> is set, lines are wrapped at the given width.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity)
    {
        ParseText();
        WrapLines(width, Size);
        return new Vector2(_lines.Width, _lines.Height) * Size;
    }

    /// <summary>Draws the text.</summary>
    /// <param name="area">The area of the text, before the transformation.</param>
    /// <param name="toWorld">The transformation from the units of <paramref name="area"/> to world units.</param>
    public void Draw(DrawList list, Rect area, in Matrix3x2 toWorld, Color tint)
    {
        if (Text.Length == 0 || Color.A * tint.A <= 0 || Size <= 0)
        {
            return;
        }

        _quads.Prepare(_content, _lines, PlaceText(area), list, toWorld);
        _quads.Draw(list, toWorld, Color, OutlineColor, tint);
    }

    /// <summary>Returns the caret position before a character in single-line text, measured from the left end of the text.</summary>
    public float GetCaretPosition(int characterIndex)
    {
        ParseText();
        var position = 0f;
        var previousEnd = 0f;
        for (var i = 0; i < _content.Count; i++)
        {
            ref readonly var item = ref _content[i];
            if (item.IsLineBreak)
            {
                break;
            }

            position += item.GetAdvanceFromPrevious(isFirstInLine: i == 0);
            if (item.TextIndex >= characterIndex)
            {
                // The caret is midway between the two glyphs.
                return i == 0 ? 0 : (previousEnd + position + item.Left) / 2 * Size;
            }

            previousEnd = position + item.Right;
        }

        return previousEnd * Size;
    }

    /// <summary>Returns the ID of the link at a position, or null.</summary>
    /// <param name="area">The area in which the text is drawn.</param>
    public string? GetLinkId(Vector2 point, Rect area)
    {
        var placement = PlaceText(area);
        for (var i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            var origin = _lines.GetOrigin(i, placement);
            var lineHeight = TextLines.LineHeight * line.RelativeSize * placement.FontSize;
            var bottom = GetLineBottom(line, origin, placement.FontSize);
            if (point.Y >= bottom && point.Y < bottom + lineHeight)
            {
                return FindLinkIdInLine(line, (point.X - origin.X) / placement.FontSize);
            }
        }

        return null;
    }

    public int LinkCount
    {
        get
        {
            ParseText();
            return _content.LinkCount;
        }
    }

    /// <summary>Returns the ID of a link by its index.</summary>
    public string GetLinkId(int linkIndex) => _content.GetLinkId(linkIndex + 1);

    /// <summary>Returns the area of a link by its index. If the link continues on the next line, only its first part is returned.</summary>
    /// <param name="area">The area in which the text is drawn. Returned if the link is not visible.</param>
    public Rect GetLinkArea(int linkIndex, Rect area)
    {
        var placement = PlaceText(area);
        for (var i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            if (!TryFindLink(line, linkNumber: linkIndex + 1, out var start, out var end))
            {
                continue;
            }

            var size = placement.FontSize;
            var origin = _lines.GetOrigin(i, placement);
            var height = TextLines.LineHeight * line.RelativeSize * size;
            return new Rect(origin.X + (start * size), GetLineBottom(line, origin, size), (end - start) * size, height);
        }

        return area;
    }

    /// <summary>
    /// Returns the ID of the link at a horizontal position in a line, or null. The gap after a character belongs to that character.
    /// </summary>
    private string? FindLinkIdInLine(TextLine line, float x)
    {
        if (x >= line.Width)
        {
            return null;
        }

        var position = 0f;
        var linkNumber = 0;
        for (var i = line.FirstIndex; i < line.FirstIndex + line.Count; i++)
        {
            ref readonly var item = ref _content[i];
            position += item.GetAdvanceFromPrevious(isFirstInLine: i == line.FirstIndex);
            if (x < position + item.Left)
            {
                break;
            }

            linkNumber = item.LinkNumber;
        }

        return linkNumber > 0 ? _content.GetLinkId(linkNumber) : null;
    }

    private static float GetLineBottom(in TextLine line, Vector2 origin, float size) =>
        origin.Y + ((TextLines.Ascent - TextLines.LineHeight) * line.RelativeSize * size);

    /// <summary>Returns whether a line contains a link, and the positions of its start and end in the line.</summary>
    private bool TryFindLink(in TextLine line, int linkNumber, out float start, out float end)
    {
        start = 0;
        end = 0;
        var isFound = false;
        var position = 0f;
        for (var i = line.FirstIndex; i < line.FirstIndex + line.Count; i++)
        {
            ref readonly var item = ref _content[i];
            position += item.GetAdvanceFromPrevious(isFirstInLine: i == line.FirstIndex);
            if (item.LinkNumber != linkNumber)
            {
                continue;
            }

            if (!isFound)
            {
                isFound = true;
                start = position + item.Left;
            }

            end = position + item.Right;
        }

        // A link whose only characters are invisible has no area.
        return end > start;
    }

    private TextPlacement PlaceText(Rect area)
    {
        ParseText();
        var size = AdaptsFontSize ? GetFittingSize(area) : Size;
        WrapLines(area.Width, size);
        return new TextPlacement(_version, area, size, OutlineWidth * size / Size, Alignment, VerticalAlignment);
    }

    private void ParseText()
    {
        if (_isParsed)
        {
            return;
        }

        _isParsed = true;
        _content.Read(Text, Nexo.Font.GetByName(Font), Size, IsBold, hasTags: !IsPlainText);
        _wrappedWidth = float.NaN;
        _lastFitting = default;
    }

    private void WrapLines(float width, float size)
    {
        var lineWidth = Wraps ? width / size : float.PositiveInfinity;
        if (lineWidth == _wrappedWidth)
        {
            return;
        }

        _wrappedWidth = lineWidth;
        _version++;
        _lines.Wrap(_content, lineWidth);
        if (BalancesLines && Wraps && _lines.Count > 1)
        {
            BalanceLines(lineWidth);
        }
    }

    /// <summary>Reduces the line width as far as possible without adding lines or splitting words.</summary>
    private void BalanceLines(float width)
    {
        var lineCount = _lines.Count;
        var tooNarrow = 0f;
        var wideEnough = width;
        for (var i = 0; i < SearchSteps; i++)
        {
            var middle = (tooNarrow + wideEnough) / 2;
            _lines.Wrap(_content, middle);
            var isTooNarrow = _lines.Count > lineCount || _lines.HasSplitWord;
            if (isTooNarrow)
            {
                tooNarrow = middle;
            }
            else
            {
                wideEnough = middle;
            }
        }

        _lines.Wrap(_content, wideEnough);
    }

    private float GetFittingSize(Rect area)
    {
        var fitting = new Fitting(area.Width, area.Height, MinSize, MaxSize, Wraps);
        if (fitting != _lastFitting)
        {
            _lastFitting = fitting;
            _fittedSize = Wraps ? GetFittingSizeWithWrapping(area) : GetFittingSizeWithoutWrapping(area);
        }

        return _fittedSize;
    }

    /// <summary>Returns the largest font size at which unwrapped text fits an area.</summary>
    private float GetFittingSizeWithoutWrapping(Rect area)
    {
        WrapLines(0, 1);
        var size = Math.Min(area.Width / Math.Max(_lines.Width, 0.01f), area.Height / _lines.Height);
        return Math.Clamp(size, MinSize, Math.Max(MinSize, MaxSize));
    }

    /// <summary>Returns the largest font size at which wrapped text fits an area.</summary>
    /// <remarks>
    /// Uses a binary search, because the lines are wrapped differently at each size. The caller must wrap the lines again for the returned
    /// size.
    /// </remarks>
    private float GetFittingSizeWithWrapping(Rect area)
    {
        // Sizes are tried in whole steps above the smallest size.
        var fittingStep = 0;
        var tooLargeStep = (int)(MaxSize - MinSize) + 1;
        while (tooLargeStep - fittingStep > 1)
        {
            var step = (fittingStep + tooLargeStep) / 2;
            var size = MinSize + step;
            WrapLines(area.Width, size);
            var fits = !_lines.HasSplitWord && _lines.Height * size <= area.Height;
            if (fits)
            {
                fittingStep = step;
            }
            else
            {
                tooLargeStep = step;
            }
        }

        return MinSize + fittingStep;
    }

    private void SetField<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            _isParsed = false;
        }
    }

    private readonly record struct Fitting(float Width, float Height, float Smallest, float Largest, bool Wraps);
}
