using System.Numerics;

namespace Nexo;

/// <summary>Builds a UI element.</summary>
/// <remarks>
/// Distances are measured inwards from the given side, so negative distances move the element outside its parent. An element without an
/// explicit size is as large as its content.
/// </remarks>
public sealed class UiBuilder : SceneObjectBuilder<UiBuilder>
{
    private UiBuilder? _content;
    private Insets _padding;

    internal UiBuilder(string name)
        : base(name)
    {
        Object.Layer = Canvas.Layer;
        UiTransform = Object.Add(new UiTransform { FitsContentWidth = true, FitsContentHeight = true });
    }

    public UiTransform UiTransform { get; }

    protected override SceneObject ContentObject => _content?.ContentObject ?? Object;

    /// <summary>Sets the element that all further children are added to.</summary>
    public UiBuilder WithChildContainer(UiBuilder content)
    {
        _content = content;
        return this;
    }

    public UiBuilder Size(float width, float height) => Width(width).Height(height);

    public UiBuilder Width(float width)
    {
        UiTransform.FitsContentWidth = false;
        UiTransform.SizeDelta = UiTransform.SizeDelta with { X = width };
        return this;
    }

    public UiBuilder Height(float height)
    {
        UiTransform.FitsContentHeight = false;
        UiTransform.SizeDelta = UiTransform.SizeDelta with { Y = height };
        return this;
    }

    /// <summary>Makes the element as wide as its content, up to a maximum.</summary>
    public UiBuilder MaxWidth(float width)
    {
        UiTransform.MaxWidth = width;
        return this;
    }

    /// <summary>Makes the element as wide as its parent, minus a margin on both sides.</summary>
    public UiBuilder FillWidth(float margin = 0) => SetAnchors(Axis.X, from: 0, to: 1, distance: 0).Width(-2 * margin);

    /// <summary>Makes the element as high as its parent, minus the margins.</summary>
    public UiBuilder FillHeight(float top = 0, float bottom = 0) =>
        SetAnchors(Axis.Y, from: 0, to: 1, distance: (bottom - top) / 2).Height(-top - bottom);

    /// <summary>Makes the element as large as its parent, minus the margins.</summary>
    public UiBuilder Fill(float sides = 0, float top = 0, float bottom = 0) => FillWidth(sides).FillHeight(top, bottom);

    /// <summary>
    /// Makes the element as large as the whole window if the window is wide, otherwise as large as the game area, minus the margins.
    /// </summary>
    /// <remarks>The parent must be a canvas or an element that fills a canvas.</remarks>
    public UiBuilder FillWindow(float sides = 0, float top = 0, float bottom = 0) => AdaptToWindow(element =>
    {
        var widthOutsideScreen = UiTransform.Canvas?.SideMargin ?? Layout.SideMargin;
        element.Fill(sides - widthOutsideScreen, top, bottom);
    });

    public UiBuilder Left(float distance = 0) => SetAnchors(Axis.X, from: 0, to: 0, distance);

    public UiBuilder Right(float distance = 0) => SetAnchors(Axis.X, from: 1, to: 1, -distance);

    public UiBuilder Top(float distance = 0) => SetAnchors(Axis.Y, from: 1, to: 1, -distance);

    public UiBuilder Bottom(float distance = 0) => SetAnchors(Axis.Y, from: 0, to: 0, distance);

    public UiBuilder TopLeft(float fromLeft = 0, float fromTop = 0) => Left(fromLeft).Top(fromTop);

    public UiBuilder TopRight(float fromRight = 0, float fromTop = 0) => Right(fromRight).Top(fromTop);

    public UiBuilder BottomLeft(float fromLeft = 0, float fromBottom = 0) => Left(fromLeft).Bottom(fromBottom);

    public UiBuilder BottomRight(float fromRight = 0, float fromBottom = 0) => Right(fromRight).Bottom(fromBottom);

    /// <summary>Moves the element by an offset.</summary>
    public UiBuilder Offset(float right, float up = 0)
    {
        UiTransform.AnchoredPosition += new Vector2(right, up);
        return this;
    }

    /// <summary>Makes the element take up a share of the remaining space in its row or column.</summary>
    public UiBuilder Grow(float share = 1)
    {
        UiTransform.GrowShare = share;
        return this;
    }

    /// <summary>Excludes the element from the layout of its row, column or grid.</summary>
    public UiBuilder IgnoreLayout()
    {
        UiTransform.IgnoresLayout = true;
        return this;
    }

    /// <summary>Arranges the children from left to right.</summary>
    public UiBuilder Row(float gap = 0) => AddLayout(new Row { Gap = gap });

    /// <summary>Arranges the children from top to bottom.</summary>
    public UiBuilder Column(float gap = 0) => AddLayout(new Column { Gap = gap });

    /// <summary>Arranges the children in columns of equal width.</summary>
    public UiBuilder Grid(int columns, float rowHeight, float gap = 0) =>
        AddLayout(new Grid { Columns = columns, CellSize = new Vector2(0, rowHeight), Gap = new Vector2(gap) });

    /// <summary>Sets the space between the edges and the children.</summary>
    public UiBuilder Padding(Insets padding)
    {
        _padding = padding;
        ContentObject.Get<LayoutGroup>()?.Padding = padding;

        return this;
    }

    /// <summary>Sets the space between the children of a row or column.</summary>
    public UiBuilder Gap(float gap)
    {
        ((LinearLayoutGroup)ContentLayout).Gap = gap;
        return this;
    }

    /// <summary>Aligns the children to a side or corner; see <see cref="Anchor"/>.</summary>
    public UiBuilder AlignChildren(Vector2 anchor)
    {
        ContentLayout.Alignment = anchor;
        return this;
    }

    /// <summary>Makes all children as wide as the column or as high as the row.</summary>
    public UiBuilder StretchChildren()
    {
        ((LinearLayoutGroup)ContentLayout).StretchesChildren = true;
        return this;
    }

    public UiBuilder Style(BoxStyle style)
    {
        Padding(style.Padding);
        return With<Image>(image =>
        {
            image.Sprite = Ui.GetSprite(style.Sprite);
            image.Color = style.Color;
            image.IsTouchable = true;
            image.OpacityOutsideScreen = style.CoversWindow ? 1 : 0;
        });
    }

    public UiBuilder Style(TextStyle style) => With<Label>(label => label.ApplyStyle(style));

    /// <summary>Sets the colour of the image or text.</summary>
    public UiBuilder Tint(Color color)
    {
        UiTransform.Graphic!.Color = color;
        return this;
    }

    /// <summary>Wraps the text into lines of similar length, up to the given maximum width.</summary>
    public UiBuilder Wrap(float width)
    {
        Width(width);
        return With<Label>(label =>
        {
            label.Wraps = true;
            label.BalancesLines = true;
        });
    }

    /// <summary>Adds a click handler.</summary>
    public UiBuilder OnClick(Action action) => With<Button>(button => button.Clicked += action);

    private LayoutGroup ContentLayout => ContentObject.Get<LayoutGroup>()
        ?? throw new InvalidOperationException($"'{Object.Name}' has no layout. Call Row, Column or Grid first.");

    private UiBuilder AddLayout(LayoutGroup layout)
    {
        layout.Padding = _padding;
        ContentObject.Add(layout);
        if (_content != null && Object.TryGet<ScrollView>(out var scroll))
        {
            scroll.IsHorizontal = layout is Nexo.Row;
            scroll.IsVertical = !scroll.IsHorizontal;
            if (scroll.IsHorizontal)
            {
                _content.Left().FillHeight();
            }
            else
            {
                _content.Top().FillWidth();
            }
        }

        return this;
    }

    /// <summary>Sets anchors, pivot and position on one axis.</summary>
    /// <param name="axis"><see cref="Axis.X"/> or <see cref="Axis.Y"/>.</param>
    /// <param name="from">The start in the parent, from 0 to 1.</param>
    /// <param name="to">The end in the parent, from 0 to 1.</param>
    /// <param name="distance">The offset of the element from its anchors.</param>
    private UiBuilder SetAnchors(int axis, float from, float to, float distance)
    {
        UiTransform.AnchorMin = UiTransform.AnchorMin.WithElement(axis, from);
        UiTransform.AnchorMax = UiTransform.AnchorMax.WithElement(axis, to);
        UiTransform.Pivot = UiTransform.Pivot.WithElement(axis, (from + to) / 2);
        UiTransform.AnchoredPosition = UiTransform.AnchoredPosition.WithElement(axis, distance);
        return this;
    }
}
