using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows arrows beside the row of orders if the only orders that can be delivered are scrolled out of view. Tapping an arrow scrolls to the
/// order.
/// </summary>
public sealed class HiddenOrderArrows : Component
{
    private static readonly Vector2 ArrowSize = new(88, 94);
    private const float Margin = 6;
    private const float SwingDistance = 8;
    private const float SwingSpeed = 2.5f;

    private ScrollView _scrollView = null!;
    private UiTransform _visibleArea = null!;
    private UiTransform _leftArrow = null!;
    private UiTransform _rightArrow = null!;
    private InGameMenu _menu = null!;

    protected override void OnCreated()
    {
        _scrollView = Object.Get<ScrollView>()!;
        _visibleArea = Object.Get<UiTransform>()!;
        _menu = Object.GetInParents<InGameMenu>()!;
        _rightArrow = CreateArrow(direction: 1, () => ScrollTo(FindHiddenOrders().Right));
        _leftArrow = CreateArrow(direction: -1, () => ScrollTo(FindHiddenOrders().Left));
    }

    protected override void OnLateUpdate()
    {
        var (hiddenLeft, hiddenRight) = _menu.IsOrderTooltipOpen ? default : FindHiddenOrders();
        var swing = SwingDistance * MathF.Abs(MathF.Sin(Time.GameTime * SwingSpeed));
        var distanceFromEdge = Margin + (ArrowSize.X / 2) + swing;
        var leftEdge = _visibleArea.AnchoredPosition.X - (_visibleArea.SizeDelta.X / 2);
        UpdateArrow(_leftArrow, isShown: hiddenLeft != null, leftEdge + distanceFromEdge);
        UpdateArrow(_rightArrow, isShown: hiddenRight != null, InGameLayout.SideSpace - distanceFromEdge);
    }

    private static void UpdateArrow(UiTransform arrow, bool isShown, float x)
    {
        arrow.Object.SetActive(isShown);
        if (isShown)
        {
            arrow.AnchoredPosition = arrow.AnchoredPosition with { X = x };
        }
    }

    /// <summary>Creates an arrow button below the row of orders, where it does not cover the requested products.</summary>
    /// <param name="direction">1 for an arrow that points to the right, -1 for an arrow that points to the left.</param>
    private UiTransform CreateArrow(int direction, Action onClick)
    {
        var arrow = Ui.IconButton("ui/onward", Styles.RoundGreen).Size(ArrowSize.X, ArrowSize.Y).Hidden().OnClick(onClick);
        arrow = direction > 0 ? arrow.TopRight(0, 318) : arrow.TopLeft(0, 318);
        arrow.AddToScene(Object.Parent);

        // The arrow is mirrored by its scale, which must happen around its centre to keep the arrow inside the window.
        arrow.UiTransform.Pivot = arrow.UiTransform.Pivot with { X = 0.5f };
        arrow.UiTransform.Object.LocalScale = new Vector3(direction, 1, 1);
        return arrow.UiTransform;
    }

    /// <summary>
    /// Returns the nearest deliverable orders that are scrolled out of view to the left and to the right. Both are null if a deliverable
    /// order is visible.
    /// </summary>
    private (UiTransform? Left, UiTransform? Right) FindHiddenOrders()
    {
        UiTransform? left = null;
        UiTransform? right = null;
        var content = _scrollView.Content!;
        for (var i = 0; i < content.Object.ChildCount; i++)
        {
            // The first child of a card is the green background of deliverable orders.
            var card = content.Object.GetChild(i);
            var isDeliverableOrder = card.ActiveSelf && card.Get<ListItemButton>() != null && card.GetChild(0).ActiveSelf;
            if (!isDeliverableOrder)
            {
                continue;
            }

            var cardTransform = card.Get<UiTransform>()!;

            // The centre of the card, measured from the left edge of the visible area.
            var center = content.AnchoredPosition.X + card.LocalPosition.X + cardTransform.Area.Center.X - content.Area.X;
            var isVisible = center > 0 && center < _visibleArea.Size.X;
            if (isVisible)
            {
                return default;
            }

            // Cards are sorted from left to right, so the last one on the left and the first one on the right are the closest.
            if (center <= 0)
            {
                left = cardTransform;
            }
            else
            {
                right ??= cardTransform;
            }
        }

        return (left, right);
    }

    private void ScrollTo(UiTransform? card)
    {
        if (card != null)
        {
            _scrollView.ScrollIntoView(card, card.Area);
        }
    }
}
