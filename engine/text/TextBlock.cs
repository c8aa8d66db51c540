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
/// and &lt;br&gt;. Everything else in angle brackets is displayed as it is. A changed text is laid out when it is next measured or drawn.
/// Setting a property to its current value costs nothing.
/// </remarks>
public sealed class TextBlock
{
    private const int Halvings = 7;
    private readonly TextContent _content = new();
    private readonly TextLines _lines = new();
    private readonly TextQuads _quads = new();
    private bool _isRead;
    private int _version;
    private float _brokenAt = float.NaN;
    private Fitting _fitted;
    private float _fittedSize;

    public string Text
    {
        get;
        set => Change(ref field, value ?? "");
    }
    = "";

    /// <summary>The name of the font, or an empty string for the font of the game.</summary>
    public string Font
    {
        get;
        set => Change(ref field, value ?? "");
    }
    = "";

    /// <summary>The font size, in the units of the area in which the text is drawn.</summary>
    public float Size
    {
        get;
        set => Change(ref field, value);
    }
    = 40;

    /// <summary>Whether the whole text is bold.</summary>
    public bool IsBold
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Whether tags are displayed as they are, as for text that the player has typed.</summary>
    public bool IsPlain
    {
        get;
        set => Change(ref field, value);
    }

    public Color Color { get; set; } = Color.White;

    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>The width of the outline in the same units as <see cref="Size"/>, or 0 for no outline.</summary>
    public float OutlineWidth { get; set; }

    public TextAlignment Alignment { get; set; } = TextAlignment.Center;

    public VerticalAlignment VerticalAlignment { get; set; } = VerticalAlignment.Middle;

    /// <summary>Whether lines are wrapped at the width of the area.</summary>
    public bool Wraps { get; set; }

    /// <summary>Whether wrapped lines have a similar length, so that the last line does not consist of a single word.</summary>
    public bool HasEvenLines
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>
    /// Whether the text has the largest size that fits its area, between <see cref="SmallestSize"/> and <see cref="LargestSize"/>.
    /// </summary>
    /// <remarks>The outline and the sizes in tags are scaled as well.</remarks>
    public bool BestFit { get; set; }

    public float SmallestSize { get; set; } = 14;

    public float LargestSize { get; set; } = 250;

    /// <summary>Returns the size of the text. If <see cref="Wraps"/> is set, lines are wrapped at the given width.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity)
    {
        Read();
        Break(width, Size);
        return new Vector2(_lines.Width, _lines.Height) * Size;
    }

    /// <summary>Draws the text.</summary>
    /// <param name="area">The area of the text, in the units of <paramref name="world"/>.</param>
    /// <param name="world">The transformation to world units.</param>
    public void Draw(DrawList list, Rect area, in Matrix3x2 world, Color tint)
    {
        if (Text.Length == 0 || tint.A <= 0 || Size <= 0)
        {
            return;
        }

        _quads.Prepare(_content, _lines, Place(area), list, world);
        _quads.Draw(list, world, Color, OutlineColor, tint);
    }

    /// <summary>Returns the position before a character in a text of one line, measured from the left end of the text.</summary>
    public float GapBefore(int character)
    {
        Read();
        var position = 0f;
        var previousEnd = 0f;
        for (var i = 0; i < _content.Count; i++)
        {
            ref readonly var item = ref _content[i];
            if (item.Glyph == null)
            {
                break;
            }

            position += i == 0 ? -item.Left : item.Step;
            if (item.Start >= character)
            {
                // The position is in the middle between the two glyphs.
                return i == 0 ? 0 : (previousEnd + position + item.Left) / 2 * Size;
            }

            previousEnd = position + item.Right;
        }

        return previousEnd * Size;
    }

    /// <summary>Returns the ID of the link at a position, or null.</summary>
    /// <param name="area">The area in which the text is drawn.</param>
    public string? LinkAt(Vector2 point, Rect area)
    {
        var placing = Place(area);
        for (var i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            var origin = _lines.OriginOf(i, placing);
            var lineHeight = TextLines.Spacing * line.Size * placing.Size;
            var bottom = BottomOf(line, origin, placing.Size);
            if (point.Y >= bottom && point.Y < bottom + lineHeight)
            {
                return LinkIn(line, (point.X - origin.X) / placing.Size);
            }
        }

        return null;
    }

    public int LinkCount
    {
        get
        {
            Read();
            return _content.LinkCount;
        }
    }

    /// <summary>Returns the ID of a link by its index.</summary>
    public string LinkAt(int number) => _content.Link(number + 1);

    /// <summary>Returns the area of a link by its index. If the link continues on the next line, only its first part is returned.</summary>
    /// <param name="area">The area in which the text is drawn.</param>
    public Rect AreaOfLink(int number, Rect area)
    {
        var placing = Place(area);
        for (var i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            if (!TryFindLink(line, number + 1, out var start, out var end))
            {
                continue;
            }

            var size = placing.Size;
            var origin = _lines.OriginOf(i, placing);
            var height = TextLines.Spacing * line.Size * size;
            return new Rect(origin.X + (start * size), BottomOf(line, origin, size), (end - start) * size, height);
        }

        return area;
    }

    /// <summary>
    /// Returns the ID of the link at a horizontal position in a line, or null. The gap after a character belongs to that character.
    /// </summary>
    private string? LinkIn(TextLine line, float x)
    {
        var position = 0f;
        var link = 0;
        for (var i = line.First; i < line.First + line.Count && x < line.Width; i++)
        {
            ref readonly var item = ref _content[i];
            position += i == line.First ? -item.Left : item.Step;
            if (x < position + item.Left)
            {
                break;
            }

            link = item.Link;
        }

        return link > 0 ? _content.Link(link) : null;
    }

    private static float BottomOf(in TextLine line, Vector2 origin, float size) =>
        origin.Y + ((TextLines.Rise - TextLines.Spacing) * line.Size * size);

    /// <summary>Returns whether a line contains a link, and the positions of its start and end in the line.</summary>
    private bool TryFindLink(in TextLine line, int link, out float start, out float end)
    {
        start = float.NaN;
        end = 0;
        var position = 0f;
        for (var i = line.First; i < line.First + line.Count; i++)
        {
            ref readonly var item = ref _content[i];
            position += i == line.First ? -item.Left : item.Step;
            if (item.Link != link)
            {
                continue;
            }

            if (float.IsNaN(start))
            {
                start = position + item.Left;
            }

            end = position + item.Right;
        }

        return end > start;
    }

    private TextPlacing Place(Rect area)
    {
        Read();
        var size = BestFit ? Fit(area) : Size;
        Break(area.Width, size);
        return new TextPlacing(_version, area, size, OutlineWidth * size / Size, Alignment, VerticalAlignment);
    }

    private void Read()
    {
        if (_isRead)
        {
            return;
        }

        _isRead = true;
        _content.Read(Text, Nexo.Font.Named(Font), Size, IsBold, hasTags: !IsPlain);
        _brokenAt = float.NaN;
        _fitted = default;
    }

    private void Break(float width, float size)
    {
        var lineWidth = Wraps ? width / size : float.PositiveInfinity;
        if (lineWidth == _brokenAt)
        {
            return;
        }

        _brokenAt = lineWidth;
        _version++;
        _lines.Break(_content, lineWidth);
        if (HasEvenLines && Wraps && _lines.Count > 1)
        {
            EvenOut(lineWidth);
        }
    }

    /// <summary>Reduces the line width as far as possible without adding lines or splitting words.</summary>
    private void EvenOut(float width)
    {
        var count = _lines.Count;
        var tooNarrow = 0f;
        var wideEnough = width;
        for (var i = 0; i < Halvings; i++)
        {
            var middle = (tooNarrow + wideEnough) / 2;
            _lines.Break(_content, middle);
            var isTooNarrow = _lines.Count > count || _lines.SplitsWord;
            if (isTooNarrow)
            {
                tooNarrow = middle;
            }
            else
            {
                wideEnough = middle;
            }
        }

        _lines.Break(_content, wideEnough);
    }

    private float Fit(Rect area)
    {
        var fitting = new Fitting(area.Width, area.Height, SmallestSize, LargestSize, Wraps);
        if (fitting != _fitted)
        {
            _fitted = fitting;
            _fittedSize = Wraps ? FitLines(area) : FitWhole(area);
        }

        return _fittedSize;
    }

    /// <summary>Returns the largest size at which a text without wrapping fits an area.</summary>
    private float FitWhole(Rect area)
    {
        Break(0, 1);
        var size = Math.Min(area.Width / Math.Max(_lines.Width, 0.01f), area.Height / _lines.Height);
        return Math.Clamp(size, SmallestSize, Math.Max(SmallestSize, LargestSize));
    }

    /// <summary>Finds the largest size by binary search, because each size can wrap the lines differently.</summary>
    private float FitLines(Rect area)
    {
        // Sizes are tried in whole steps above the smallest size.
        var fittingStep = 0;
        var tooLargeStep = (int)(LargestSize - SmallestSize) + 1;
        while (tooLargeStep - fittingStep > 1)
        {
            var step = (fittingStep + tooLargeStep) / 2;
            var size = SmallestSize + step;
            Break(area.Width, size);
            var fits = !_lines.SplitsWord && _lines.Height * size <= area.Height;
            if (fits)
            {
                fittingStep = step;
            }
            else
            {
                tooLargeStep = step;
            }
        }

        return SmallestSize + fittingStep;
    }

    private void Change<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            _isRead = false;
        }
    }

    private readonly record struct Fitting(float Width, float Height, float Smallest, float Largest, bool Wraps);
}
