using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Points from the ends of the strip to orders that can be filled but lie out of sight; a tap brings one into view.</summary>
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
        (_strip, _view, _display) = (Object.Get<ScrollView>()!, Object.Get<Rectangle>()!, Object.GetInParents<InGameMenu>()!);
        _onward = Point(1, () => Reveal(FindHidden().Onward));
        _back = Point(-1, () => Reveal(FindHidden().Back));
    }

    protected override void OnLateUpdate()
    {
        var (back, onward) = _display.IsOrderOpen ? default : FindHidden();
        var away = -Edge - (Size.X / 2) - (Way * MathF.Abs(MathF.Sin(Time.GameTime * Speed)));
        Show(_back, back != null, -away + _view.AnchoredPosition.X - (_view.SizeDelta.X / 2));
        Show(_onward, onward != null, away + WideDisplay.Room);
    }

    private static void Show(Rectangle sign, bool isShown, float place)
    {
        sign.Object.SetActive(isShown);
        if (isShown)
        {
            sign.AnchoredPosition = sign.AnchoredPosition with { X = place };
        }
    }

    /// <summary>On the grass below the strip a sign hides nothing that a customer wants.</summary>
    private Rectangle Point(int direction, Action reveal)
    {
        var sign = Ui.IconButton("ui/onward", Styles.RoundGreen).Size(Size.X, Size.Y).Hidden().OnClick(reveal);
        sign = direction > 0 ? sign.TopRight(0, 318) : sign.TopLeft(0, 318);
        sign.AddToScene(Object.Parent);

        // Around its middle, or the one that points back would turn out of the window.
        sign.Rectangle.Pivot = sign.Rectangle.Pivot with { X = 0.5f };
        sign.Rectangle.Object.LocalScale = new Vector3(direction, 1, 1);
        return sign.Rectangle;
    }

    /// <summary>The nearest filled orders before and behind what is seen of the strip; none as long as another one is seen.</summary>
    private (Rectangle? Back, Rectangle? Onward) FindHidden()
    {
        Rectangle? back = null;
        Rectangle? onward = null;
        var content = _strip.Content!;
        for (var i = 0; i < content.Object.ChildCount; i++)
        {
            // The first thing on a card is its green ground.
            var card = content.Object.GetChild(i);
            if (!card.ActiveSelf || card.Get<ListItemButton>() == null || !card.GetChild(0).ActiveSelf)
            {
                continue;
            }

            var place = card.Get<Rectangle>()!;
            var middle = content.AnchoredPosition.X + card.LocalPosition.X + place.Area.Center.X - content.Area.X;
            if (middle > 0 && middle < _view.Size.X)
            {
                return default;
            }

            back = middle > 0 ? back : place;
            onward ??= middle > 0 ? place : null;
        }

        return (back, onward);
    }

    private void Reveal(Rectangle? card)
    {
        if (card != null)
        {
            _strip.ScrollIntoView(card, card.Area);
        }
    }
}
