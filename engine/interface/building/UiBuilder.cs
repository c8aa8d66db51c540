using System.Numerics;

namespace Nexo;

/// <summary>
/// A part of an interface while it is being written down. Distances are counted from the named side inwards; below 0 they stick
/// out. What has no size of its own is as large as what is in it.
/// </summary>
public sealed class UiBuilder : SceneObjectBuilder<UiBuilder>
{
    private UiBuilder? _content;
    private Insets _padding;

    internal UiBuilder(string name)
        : base(name)
    {
        Object.Layer = Canvas.Layer;
        Rectangle = Object.Add(new Rectangle { FitsWidth = true, FitsHeight = true });
    }

    public Rectangle Rectangle { get; }

    protected override SceneObject Inside => _content?.Inside ?? Object;

    /// <summary>Names the part inside that takes in all further children.</summary>
    public UiBuilder Into(UiBuilder content)
    {
        _content = content;
        return this;
    }

    public UiBuilder Size(float width, float height) => Width(width).Height(height);

    public UiBuilder Width(float width)
    {
        Rectangle.FitsWidth = false;
        Rectangle.SizeDelta = Rectangle.SizeDelta with { X = width };
        return this;
    }

    public UiBuilder Height(float height)
    {
        Rectangle.FitsHeight = false;
        Rectangle.SizeDelta = Rectangle.SizeDelta with { Y = height };
        return this;
    }

    /// <summary>As wide as what is in it, up to a limit.</summary>
    public UiBuilder AtMost(float width)
    {
        Rectangle.Widest = width;
        return this;
    }

    /// <summary>As wide as the part around it, less a margin on both sides.</summary>
    public UiBuilder Wide(float margin = 0) => Hold(0, 0, 1, 0).Width(-2 * margin);

    /// <summary>As high as the part around it, less a margin at either end.</summary>
    public UiBuilder Tall(float top = 0, float bottom = 0) => Hold(1, 0, 1, (bottom - top) / 2).Height(-top - bottom);

    /// <summary>Takes all the room of the part around it, less margins.</summary>
    public UiBuilder Fill(float sides = 0, float top = 0, float bottom = 0) => Wide(sides).Tall(top, bottom);

    /// <summary>
    /// Takes all the room that a wide window has, less margins, so that what is inside can hold on to the window's edges; in others it takes
    /// the screen alone. It belongs right below a canvas, or into a part that fills one.
    /// </summary>
    public UiBuilder FillWindow(float sides = 0, float top = 0, float bottom = 0) =>
        ByWindow(part => part.Fill(sides - (Rectangle.Canvas?.Beside ?? Layout.Beside), top, bottom));

    public UiBuilder Left(float distance = 0) => Hold(0, 0, 0, distance);

    public UiBuilder Right(float distance = 0) => Hold(0, 1, 1, -distance);

    public UiBuilder Top(float distance = 0) => Hold(1, 1, 1, -distance);

    public UiBuilder Bottom(float distance = 0) => Hold(1, 0, 0, distance);

    public UiBuilder TopLeft(float fromLeft = 0, float fromTop = 0) => Left(fromLeft).Top(fromTop);

    public UiBuilder TopRight(float fromRight = 0, float fromTop = 0) => Right(fromRight).Top(fromTop);

    public UiBuilder BottomLeft(float fromLeft = 0, float fromBottom = 0) => Left(fromLeft).Bottom(fromBottom);

    public UiBuilder BottomRight(float fromRight = 0, float fromBottom = 0) => Right(fromRight).Bottom(fromBottom);

    /// <summary>Moves the part from where it would be.</summary>
    public UiBuilder Shift(float right, float up = 0)
    {
        Rectangle.AnchoredPosition += new Vector2(right, up);
        return this;
    }

    /// <summary>Takes a share of the room that is left over in a row or column.</summary>
    public UiBuilder Grow(float share = 1)
    {
        Rectangle.Flexible = share;
        return this;
    }

    /// <summary>Keeps its own place among parts that stand in a row, column or grid.</summary>
    public UiBuilder Free()
    {
        Rectangle.IgnoresLayout = true;
        return this;
    }

    /// <summary>Places what is inside from left to right.</summary>
    public UiBuilder Row(float gap = 0) => Arrange(new Row { Gap = gap });

    /// <summary>Places what is inside from top to bottom.</summary>
    public UiBuilder Column(float gap = 0) => Arrange(new Column { Gap = gap });

    /// <summary>Places what is inside in columns that share the width.</summary>
    public UiBuilder Grid(int columns, float rowHeight, float gap = 0) =>
        Arrange(new Grid { Columns = columns, Cell = new Vector2(0, rowHeight), Gap = new Vector2(gap) });

    /// <summary>Keeps room free around what is placed inside.</summary>
    public UiBuilder Pad(Insets padding)
    {
        _padding = padding;
        if (Inside.Get<LayoutGroup>() is { } group)
        {
            group.Padding = padding;
        }

        return this;
    }

    /// <summary>Sets the room between neighbours in a row or column.</summary>
    public UiBuilder Gap(float gap)
    {
        ((Line)Group).Gap = gap;
        return this;
    }

    /// <summary>Moves what is placed inside to a side or corner; see <see cref="Anchor"/>.</summary>
    public UiBuilder Align(Vector2 anchor)
    {
        Group.Alignment = anchor;
        return this;
    }

    /// <summary>Makes all inside as wide as the column, or as high as the row.</summary>
    public UiBuilder Stretch()
    {
        ((Line)Group).Stretches = true;
        return this;
    }

    public UiBuilder Style(BoxStyle look)
    {
        Pad(look.Padding);
        return With<Image>(image =>
        {
            (image.Sprite, image.Color, image.IsTouchable) = (Ui.Picture(look.Sprite), look.Color, true);
            image.Spill = look.Spills ? 1 : 0;
        });
    }

    public UiBuilder Style(TextStyle look) => With<Label>(label => label.Take(look));

    /// <summary>Colours the picture or text.</summary>
    public UiBuilder Tint(Color color)
    {
        Rectangle.Graphic!.Color = color;
        return this;
    }

    /// <summary>Breaks a text into even lines of at most this width.</summary>
    public UiBuilder Wrap(float width)
    {
        Width(width);
        return With<Label>(label => label.Wraps = label.HasEvenLines = true);
    }

    /// <summary>Calls an action at each click.</summary>
    public UiBuilder OnClick(Action action) => With<Button>(button => button.Clicked += action);

    private LayoutGroup Group => Inside.Get<LayoutGroup>()
        ?? throw new InvalidOperationException($"'{Object.Name}' is neither a row, a column nor a grid.");

    private UiBuilder Arrange(LayoutGroup group)
    {
        group.Padding = _padding;
        Inside.Add(group);
        if (_content != null && Object.TryGet<ScrollView>(out var scroll))
        {
            scroll.IsHorizontal = group is Nexo.Row;
            scroll.IsVertical = !scroll.IsHorizontal;
            _ = scroll.IsHorizontal ? _content.Left().Tall() : _content.Top().Wide();
        }

        return this;
    }

    /// <summary>Fastens one direction, x (0) or y (1), between two points of the part around; a point is at once the pivot.</summary>
    private UiBuilder Hold(int axis, float from, float to, float distance)
    {
        Rectangle.AnchorMin = Rectangle.AnchorMin.WithElement(axis, from);
        Rectangle.AnchorMax = Rectangle.AnchorMax.WithElement(axis, to);
        Rectangle.Pivot = Rectangle.Pivot.WithElement(axis, (from + to) / 2);
        Rectangle.AnchoredPosition = Rectangle.AnchoredPosition.WithElement(axis, distance);
        return this;
    }
}
