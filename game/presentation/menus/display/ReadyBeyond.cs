using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Points from the edge of the strip to an order that can be filled but lies out of sight; a tap brings it into view.</summary>
public sealed class ReadyBeyond : Component
{
    private const float GlideSeconds = 0.35f;
    private const float Margin = 24;
    private const float Way = 8;
    private const float Speed = 5;

    private ScrollView _strip = null!;
    private Rectangle _sign = null!;
    private InGameMenu _display = null!;
    private float _place;

    protected override void OnCreated()
    {
        (_strip, _display) = (Object.Get<ScrollView>()!, Object.GetInParents<InGameMenu>()!);

        // On the grass below the strip it hides nothing that a customer wants.
        var sign = Ui.IconButton("ui/onward", Looks.RoundGreen).Size(88, 94).TopRight(6, 318).Hidden().OnClick(Glide);
        sign.Wake(Object.Parent);
        _sign = sign.Rectangle;
        _place = _sign.AnchoredPosition.X;
    }

    protected override void OnLateUpdate()
    {
        var isNeeded = !_display.IsOrderOpen && FindWay() < 0;
        if (_sign.Object.ActiveSelf != isNeeded)
        {
            _sign.Object.SetActive(isNeeded);
        }

        if (isNeeded)
        {
            var end = _place + (Object.Get<Rectangle>()!.SizeDelta.X / 2);
            _sign.AnchoredPosition = _sign.AnchoredPosition with { X = end - (Way * MathF.Abs(MathF.Sin(Time.GameTime * Speed / 2))) };
        }
    }

    /// <summary>How far the strip has to move to show the nearest filled order behind its right end; 0 if one is seen, or if there is none.</summary>
    private float FindWay()
    {
        var content = _strip.Content!;
        var (left, right) = (-content.AnchoredPosition.X, _strip.Object.Get<Rectangle>()!.Size.X - content.AnchoredPosition.X);
        var way = 0f;
        for (var i = 0; i < content.Object.ChildCount; i++)
        {
            var card = content.Object.Child(i);
            if (!card.ActiveSelf || card.Get<ListItemButton>() == null || !card.Child(0).ActiveSelf)
            {
                continue;
            }

            var place = card.Get<Rectangle>()!;
            var start = card.LocalPosition.X + place.Area.X - content.Area.X;
            if (start + (place.Size.X / 2) < right && start + (place.Size.X / 2) > left)
            {
                return 0;
            }

            if (way == 0 && start + (place.Size.X / 2) >= right)
            {
                way = right - start - place.Size.X - Margin;
            }
        }

        return way;
    }

    private void Glide()
    {
        var content = _strip.Content!;
        _strip.Stop();
        Tweens.Cancel(content.Object);
        Tweens.MoveAnchored(content, content.AnchoredPosition + new System.Numerics.Vector2(FindWay(), 0), GlideSeconds).Eased(Ease.OutCubic);
    }
}
