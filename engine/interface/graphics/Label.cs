using System.Numerics;

namespace Nexo;

/// <summary>Shows rich text within its rectangle.</summary>
public sealed class Label : Graphic, IPointerClick, IFocusable
{
    private const float LinkMargin = 7;
    private readonly TextBlock _block = new();
    private Action<string>? _linkClicked;

    /// <summary>Told the id of a link in the text that is clicked. A label with listeners can be touched.</summary>
    public event Action<string> LinkClicked
    {
        add
        {
            _linkClicked += value;
            IsTouchable = true;
        }

        remove => _linkClicked -= value;
    }

    public string Text
    {
        get => _block.Text;
        set => Change(_block.Text, value, static (block, v) => block.Text = v);
    }

    public override Color Color
    {
        get => _block.Color.WithAlpha(base.Color.A);
        set
        {
            // Fading a text does not lay it out anew.
            _block.Color = value.WithAlpha(1);
            base.Color = Color.White.WithAlpha(value.A);
        }
    }

    /// <summary>Height of the letters.</summary>
    public float FontSize
    {
        get => _block.Size;
        set => Change(_block.Size, value, static (block, v) => block.Size = v);
    }

    public TextAlignment Alignment
    {
        get => _block.Alignment;
        set => _block.Alignment = value;
    }

    public VerticalAlignment VerticalAlignment
    {
        get => _block.VerticalAlignment;
        set => _block.VerticalAlignment = value;
    }

    /// <summary>Breaks lines at the width of the rectangle.</summary>
    public bool Wraps
    {
        get => _block.Wraps;
        set => Change(_block.Wraps, value, static (block, v) => block.Wraps = v);
    }

    /// <summary>Makes the lines of a text that wraps about equally long.</summary>
    public bool HasEvenLines
    {
        get => _block.HasEvenLines;
        set => Change(_block.HasEvenLines, value, static (block, v) => block.HasEvenLines = v);
    }

    /// <summary>Chooses the largest size at which the text fits its rectangle, between the two limits.</summary>
    public bool BestFit
    {
        get => _block.BestFit;
        set => _block.BestFit = value;
    }

    public float SmallestSize
    {
        get => _block.SmallestSize;
        set => _block.SmallestSize = value;
    }

    public float LargestSize
    {
        get => _block.LargestSize;
        set => _block.LargestSize = value;
    }

    /// <summary>Shows everything as it is written, tags as well; for what a player types.</summary>
    public bool IsPlain
    {
        get => _block.IsPlain;
        set => Change(_block.IsPlain, value, static (block, v) => block.IsPlain = v);
    }

    /// <summary>Each link can have the focus.</summary>
    int IFocusable.FocusStops => _linkClicked == null ? 0 : _block.LinkCount;

    Rect IFocusable.FocusArea(int stop)
    {
        var link = _block.AreaOfLink(stop, Rectangle.Area);
        return link with { X = link.X - LinkMargin, Width = link.Width + (2 * LinkMargin) };
    }

    bool IFocusable.OnKey(KeyPress press, int stop)
    {
        if (press.Key is not (Key.Enter or Key.Space))
        {
            return false;
        }

        Guard.Raise(_linkClicked, _block.LinkAt(stop));
        return true;
    }

    /// <summary>How far from its left end a text of one line has the gap before a character.</summary>
    public float GapBefore(int character) => _block.GapBefore(character);

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (Rectangle.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera) && _block.LinkAt(point, Rectangle.Area) is { } link)
        {
            Guard.Raise(_linkClicked, link);
        }
    }

    public void Take(TextStyle look)
    {
        look.ApplyTo(_block);
        Color = look.Color;
        ContentChanged();
    }

    internal override float Measure(int axis) =>
        axis == 1 && Wraps ? _block.Measure(Rectangle.Extent(0)).Y : _block.Measure()[axis];

    internal override void Draw(DrawList list, in Matrix3x2 world, Color tint) =>
        _block.Draw(list, Rectangle.Area, world, tint * base.Color);

    private void Change<T>(T old, T value, Action<TextBlock, T> set)
    {
        if (!EqualityComparer<T>.Default.Equals(old, value))
        {
            set(_block, value);
            ContentChanged();
        }
    }
}
