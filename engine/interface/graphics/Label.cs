using System.Numerics;

namespace Nexo;

/// <summary>Draws rich text within its rectangle.</summary>
public sealed class Label : Graphic, IPointerClick, IFocusable
{
    private const float LinkMargin = 7;
    private readonly TextBlock _block = new();
    private Action<string>? _linkClicked;

    /// <summary>Raised with the ID of a link when the player clicks that link. A label with an event handler can be touched.</summary>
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
        set => SetField(_block.Text, value, static (block, v) => block.Text = v);
    }

    public override Color Color
    {
        get => _block.Color;
        set => _block.Color = value;
    }

    /// <summary>The font size in canvas units.</summary>
    public float FontSize
    {
        get => _block.Size;
        set => SetField(_block.Size, value, static (block, v) => block.Size = v);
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

    /// <summary>Whether to wrap lines at the width of the rectangle.</summary>
    public bool Wraps
    {
        get => _block.Wraps;
        set => SetField(_block.Wraps, value, static (block, v) => block.Wraps = v);
    }

    /// <summary>Whether to give wrapped lines a similar length.</summary>
    public bool BalancesLines
    {
        get => _block.BalancesLines;
        set => SetField(_block.BalancesLines, value, static (block, v) => block.BalancesLines = v);
    }

    /// <summary>
    /// Whether to use the largest font size that fits the rectangle, between <see cref="MinFontSize"/> and <see cref="MaxFontSize"/>.
    /// </summary>
    public bool AdaptsFontSize
    {
        get => _block.AdaptsFontSize;
        set => _block.AdaptsFontSize = value;
    }

    public float MinFontSize
    {
        get => _block.MinSize;
        set => _block.MinSize = value;
    }

    public float MaxFontSize
    {
        get => _block.MaxSize;
        set => _block.MaxSize = value;
    }

    /// <summary>Whether to display tags literally, for example in text that the player has typed.</summary>
    public bool IsPlainText
    {
        get => _block.IsPlainText;
        set => SetField(_block.IsPlainText, value, static (block, v) => block.IsPlainText = v);
    }

    /// <summary>The number of links, because each of them can have the focus.</summary>
    int IFocusable.FocusStopCount => _linkClicked == null ? 0 : _block.LinkCount;

    Rect IFocusable.GetFocusArea(int stopIndex)
    {
        var link = _block.GetLinkArea(stopIndex, UiTransform.Area);
        return link with { X = link.X - LinkMargin, Width = link.Width + (2 * LinkMargin) };
    }

    bool IFocusable.OnKey(KeyPress press, int stopIndex)
    {
        if (press.Key is not (Key.Enter or Key.Space))
        {
            return false;
        }

        SafeInvoker.Raise(_linkClicked, _block.GetLinkId(stopIndex));
        return true;
    }

    /// <summary>Returns the caret position before a character in single-line text, measured from the left end of the text.</summary>
    public float GetCaretPosition(int character) => _block.GetCaretPosition(character);

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (!UiTransform.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            return;
        }

        var link = _block.GetLinkId(point, UiTransform.Area);
        if (link != null)
        {
            SafeInvoker.Raise(_linkClicked, link);
        }
    }

    public void ApplyStyle(TextStyle style)
    {
        style.ApplyTo(_block);
        OnContentChanged();
    }

    internal override float Measure(int axis)
    {
        // The height of wrapped text depends on its width.
        var isWrappedHeight = axis == Axis.Y && Wraps;
        return isWrappedHeight ? _block.Measure(UiTransform.GetLength(Axis.X)).Y : _block.Measure()[axis];
    }

    internal override void Draw(DrawList list, in Matrix3x2 toWorld, Color tint) =>
        _block.Draw(list, UiTransform.Area, toWorld, tint);

    private void SetField<T>(T currentValue, T newValue, Action<TextBlock, T> applyValue)
    {
        if (!EqualityComparer<T>.Default.Equals(currentValue, newValue))
        {
            applyValue(_block, newValue);
            OnContentChanged();
        }
    }
}
