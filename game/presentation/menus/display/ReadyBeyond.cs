using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows arrows beside the row of orders if the only orders that can be delivered are scrolled out of view. Tapping an arrow scrolls to the
/// order.
/// </summary>
public sealed class ReadyBeyond : Component
{
    private static readonly Vector2 Size = new(88, 94);
    private const float Edge = 6;
    private const float Way = 8;
    private const float Speed = 2.5f;

    private ScrollView _strip = null!;
    private Rectangle _view = null!;
    private Rectangle _back = null!;
    private Rectangle _onward = null!;
    private InGameMenu _display = null!;

    protected override void OnCreated()
    {
        _strip = Object.Get<ScrollView>()!;
        _view = Object.Get<Rectangle>()!;
        _display = Object.GetInParents<InGameMenu>()!;
        _onward = Point(1, () => Reveal(FindHidden().Right));
        _back = Point(-1, () => Reveal(FindHidden().Left));
    }

    protected override void OnLateUpdate()
    {
        var (left, right) = _display.IsOrderOpen ? default : FindHidden();
        var swing = Way * MathF.Abs(MathF.Sin(Time.GameTime * Speed));
        var distance = Edge + (Size.X / 2) + swing;
        Show(_back, left != null, distance + _view.AnchoredPosition.X - (_view.SizeDelta.X / 2));
        Show(_onward, right != null, WideDisplay.Room - distance);
    }

    private static void Show(Rectangle sign, bool isShown, float place)
    {
        sign.Object.SetActive(isShown);
        if (isShown)
        {
            sign.AnchoredPosition = sign.AnchoredPosition with { X = place };
        }
    }

    /// <summary>Creates an arrow button below the row, where it covers nothing that customers request.</summary>
    private Rectangle Point(int direction, Action reveal)
    {
        var sign = Ui.IconButton("ui/onward", Styles.RoundGreen).Size(Size.X, Size.Y).Hidden().OnClick(reveal);
        sign = direction > 0 ? sign.TopRight(0, 318) : sign.TopLeft(0, 318);
        sign.Wake(Object.Parent);

        // The arrow is mirrored by its scale, which must happen around its centre to keep the arrow inside the window.
        sign.Rectangle.Pivot = sign.Rectangle.Pivot with { X = 0.5f };
        sign.Rectangle.Object.LocalScale = new Vector3(direction, 1, 1);
        return sign.Rectangle;
    }

    /// <summary>
    /// Returns the closest deliverable order on each side of the visible part of the row, or nothing if such an order is visible.
    /// </summary>
    private (Rectangle? Left, Rectangle? Right) FindHidden()
    {
        Rectangle? left = null;
        Rectangle? right = null;
        var content = _strip.Content!;
        for (var i = 0; i < content.Object.ChildCount; i++)
        {
            // The first child of a card is the green background of deliverable orders.
            var card = content.Object.Child(i);
            if (!card.ActiveSelf || card.Get<ListItemButton>() == null || !card.Child(0).ActiveSelf)
            {
                continue;
            }

            var area = card.Get<Rectangle>()!;
            var center = content.AnchoredPosition.X + card.LocalPosition.X + area.Area.Center.X - content.Area.X;
            if (center > 0 && center < _view.Size.X)
            {
                return default;
            }

            if (center <= 0)
            {
                left = area;
            }
            else
            {
                right ??= area;
            }
        }

        return (left, right);
    }

    private void Reveal(Rectangle? card)
    {
        if (card != null)
        {
            _strip.Reveal(card, card.Area);
        }
    }
}
