using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Points from the end of the strip to an order that can be filled but lies out of sight; a tap brings it into view.</summary>
public sealed class ReadyBeyond : Component
{
    private const float Way = 8;
    private const float Speed = 2.5f;

    private ScrollView _strip = null!;
    private Rectangle _view = null!;
    private Rectangle _sign = null!;
    private InGameMenu _display = null!;
    private float _place;

    protected override void OnCreated()
    {
        (_strip, _view, _display) = (Object.Get<ScrollView>()!, Object.Get<Rectangle>()!, Object.GetInParents<InGameMenu>()!);

        // On the grass below the strip it hides nothing that a customer wants.
        var sign = Ui.IconButton("ui/onward", Looks.RoundGreen).Size(88, 94).TopRight(6, 318).Hidden().OnClick(Reveal);
        sign.Wake(Object.Parent);
        (_sign, _place) = (sign.Rectangle, sign.Rectangle.AnchoredPosition.X);
    }

    protected override void OnLateUpdate()
    {
        _sign.Object.SetActive(!_display.IsOrderOpen && FindHidden() != null);
        if (_sign.Object.ActiveSelf)
        {
            var end = _place + WideDisplay.Room;
            _sign.AnchoredPosition = _sign.AnchoredPosition with { X = end - (Way * MathF.Abs(MathF.Sin(Time.GameTime * Speed))) };
        }
    }

    /// <summary>The nearest filled order behind the end of the strip; none as long as another one is seen.</summary>
    private Rectangle? FindHidden()
    {
        Rectangle? hidden = null;
        var content = _strip.Content!;
        for (var i = 0; i < content.Object.ChildCount; i++)
        {
            // The first thing on a card is its green ground.
            var card = content.Object.Child(i);
            if (!card.ActiveSelf || card.Get<ListItemButton>() == null || !card.Child(0).ActiveSelf)
            {
                continue;
            }

            var place = card.Get<Rectangle>()!;
            var middle = content.AnchoredPosition.X + card.LocalPosition.X + place.Area.Center.X - content.Area.X;
            if (middle > 0 && middle < _view.Size.X)
            {
                return null;
            }

            hidden ??= middle > 0 ? place : null;
        }

        return hidden;
    }

    private void Reveal()
    {
        if (FindHidden() is { } card)
        {
            _strip.Reveal(card, card.Area);
        }
    }
}
