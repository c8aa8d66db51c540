/*
 * Places a mark at the right of the ScrollView on the same object; Follow resizes and moves it on
 * creation and on each late update, reading the list's current measurements.
 */
using Nexo;

namespace Kit;

/// <summary>Shows the scroll position at the side of a list.</summary>
public sealed class ScrollMark : Component
{
    private const float Shortest = 70;
    private ScrollView _list = null!;
    private Image _mark = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        Ui.Image("ui/scrollbar").Size(18, Shortest).TopRight().Out(out _mark).Wake(Object);
        _mark.KeepsAspect = false;
        Follow();
    }

    protected override void OnLateUpdate() => Follow();

    private void Follow()
    {
        var content = _list.Content!;
        var viewHeight = Object.Get<Rectangle>()!.Size.Y;
        var contentHeight = content.Size.Y;
        var hiddenHeight = contentHeight - viewHeight;
        var canScroll = hiddenHeight > 1;

        // A view of 500 over content of 2000 gives 125; over 5000 it gives 50, raised to Shortest.
        // The inner maximum prevents division by zero for an empty list.
        var markHeight = MathF.Max(Shortest, viewHeight * viewHeight / MathF.Max(contentHeight, 1));
        var position = canScroll ? Math.Clamp(content.AnchoredPosition.Y / hiddenHeight, 0, 1) : 0;
        var mark = _mark.Rectangle;
        mark.SizeDelta = mark.SizeDelta with { Y = markHeight };
        mark.AnchoredPosition = mark.AnchoredPosition with { Y = -position * (viewHeight - markHeight) };
        // The mark is hidden by opacity alone, so it reappears once the content outgrows the view.
        _mark.Color = Color.White.WithAlpha(canScroll ? 1 : 0);
    }
}
