/*
 * Build puts a tappable card on a canvas and attaches a PlacementIcon to the neighbour's picture,
 * which OnUpdate then rocks.
 */
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>What is seen of an ad before it is opened: a neighbour with a gift who nods now and then.</summary>
internal sealed class PlacementIcon : Component
{
    private const float Rest = 3;
    private const float Nod = 0.6f;
    private static readonly string[] Neighbours = ["bruno", "priya", "leo", "mia", "finn"];

    public static UiBuilder Build(Rect area, Action onClick)
    {
        // Follows the shorter side, so that the gift also fits a narrow icon: an area of 200 by
        // 150 gives 54.
        var gift = 0.36f * MathF.Min(area.Width, area.Height);
        return Ui.Canvas("placement").With<Canvas>(static canvas => (canvas.SortingOrder, canvas.IsSystemCanvas) = (BannerView.Order, true)).Children(
            Ui.Box("icon", Styles.Card).TopLeft(area.X, area.Y).Size(area.Width, area.Height).OnClick(onClick).Children(
                Ui.Image($"customers/{Neighbours[Random.Shared.Next(Neighbours.Length)]}")
                    .Fill(sides: 12, top: 10, bottom: 40).With<PopIn>().With(new PlacementIcon()),
                Ui.Image("ui/gift").Size(gift, gift).BottomRight(10, 36),
                Ui.Text("Practice ad", Styles.Small with { Size = 22 }).FontSizeInWideWindow(Styles.MinSizeInWideWindow).Bottom(21)));
    }

    protected override void OnUpdate()
    {
        var since = Time.RealTime % Rest;
        // The swing shrinks to nothing as the time nears Nod, so the picture comes to rest without
        // a jump: about 6.1 degrees at 0.075 seconds, 0 from 0.6 on.
        Object.LocalAngles = new(0, 0, since < Nod ? 7 * MathF.Sin(since * 21) * (1 - (since / Nod)) : 0);
    }
}
