/*
 * Builds a canvas with a clickable card that offers an ad, and swings the character picture on it.
 * Build attaches the component to the picture alone, so OnUpdate turns neither the gift nor the
 * label.
 */
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>The icon that opens a rewarded ad: a neighbour with a gift, who nods regularly.</summary>
internal sealed class AdPlacementIcon : Component
{
    private const float NodInterval = 3;
    private const float NodDuration = 0.6f;
    private const float MaximumAngle = 7;
    private const float NodSpeed = 21;
    private static readonly string[] CharacterNames = ["bruno", "priya", "leo", "mia", "finn"];

    public static UiBuilder Build(Rect area, Action onClick)
    {
        // Based on the shorter side, so the gift also fits a narrow area: 200 by 100 gives 36.
        var giftSize = 0.36f * MathF.Min(area.Width, area.Height);
        var characterName = CharacterNames[Random.Shared.Next(CharacterNames.Length)];
        return Ui.Canvas("placement").With<Canvas>(PlaceAboveGame).Children(
            Ui.Box("icon", Styles.Card).TopLeft(area.X, area.Y).Size(area.Width, area.Height).OnClick(onClick).Children(
                Ui.Image($"customers/{characterName}").Fill(sides: 12, top: 10, bottom: 40).With<PopIn>().With(new AdPlacementIcon()),
                Ui.Image("ui/gift").Size(giftSize, giftSize).BottomRight(10, 36),
                Ui.Text("Ad", Styles.Small with { Size = 22 }).FontSizeInWideWindow(Styles.MinFontSizeInWideWindow).Bottom(21)));
    }

    protected override void OnUpdate()
    {
        var seconds = Time.RealTime % NodInterval;
        // Falls from 1 to 0 within the first 0.6 seconds of each 3-second cycle, then stays 0, so
        // the picture rests upright. At 0.075 seconds it is 0.875, the sine is about 1, and the
        // angle is about 6.1 degrees.
        var strength = Math.Max(0, 1 - (seconds / NodDuration));
        Object.LocalAngles = new(0, 0, MaximumAngle * strength * MathF.Sin(seconds * NodSpeed));
    }

    private static void PlaceAboveGame(Canvas canvas)
    {
        canvas.SortingOrder = BannerView.SortingOrder;
        canvas.IsSystemCanvas = true;
    }
}
