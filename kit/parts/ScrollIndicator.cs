/*
 * Draws an indicator over the right side of the ScrollView on the same object, with its height and
 * position computed from the content's size and offset. OnCreated stores the image that
 * UpdateIndicator changes, and each late update computes everything afresh, so no scroll state is
 * kept.
 */
using Nexo;

namespace Kit;

/// <summary>Shows the scroll position at the side of a list.</summary>
public sealed class ScrollIndicator : Component
{
    private const float MinIndicatorHeight = 70;
    private ScrollView _list = null!;
    private Image _indicator = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        Ui.Image("ui/scrollbar").Size(18, MinIndicatorHeight).TopRight().StoreIn(out _indicator).AddToScene(Object);
        _indicator.KeepsAspectRatio = false;
        UpdateIndicator();
    }

    protected override void OnLateUpdate() => UpdateIndicator();

    private void UpdateIndicator()
    {
        var content = _list.Content!;
        var viewHeight = Object.Get<UiTransform>()!.Size.Y;
        var contentHeight = content.Size.Y;
        var hiddenHeight = contentHeight - viewHeight;
        // Besides ignoring differences of up to one unit, this keeps the division by hiddenHeight
        // away from zero.
        var canScroll = hiddenHeight > 1;

        // The indicator covers the same share of the view as the view covers of the content.
        var indicatorHeight = MathF.Max(MinIndicatorHeight, viewHeight * viewHeight / MathF.Max(contentHeight, 1));
        var scrollFraction = canScroll ? Math.Clamp(content.AnchoredPosition.Y / hiddenHeight, 0, 1) : 0;
        var indicatorTransform = _indicator.UiTransform;
        indicatorTransform.SizeDelta = indicatorTransform.SizeDelta with { Y = indicatorHeight };
        // Only the height that the indicator leaves free is travelled, so it ends flush with the
        // bottom. View 400 and content 1000 give height 160; at offset 300 of 600 the distance is
        // 0.5 * 240 = 120.
        var distanceFromTop = scrollFraction * (viewHeight - indicatorHeight);
        indicatorTransform.AnchoredPosition = indicatorTransform.AnchoredPosition with { Y = -distanceFromTop };
        _indicator.Color = Color.White.WithAlpha(canScroll ? 1 : 0);
    }
}
