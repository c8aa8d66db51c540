/*
 * Overlays two gradient strips on the ends of the scroll view on its own object. OnCreated builds
 * them, and Fade then recomputes their opacity in each late update from how far the content
 * extends past each end.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets a list fade into the sheet at the ends beyond which it goes on.</summary>
internal sealed class ListEdges : Component
{
    private const float Height = 56;
    private static readonly Color PaperAbove = Color.Parse("#fff7e6");
    private static readonly Color PaperBelow = Color.Parse("#ffefd3");

    private ScrollView _list = null!;
    private Image _above = null!;
    private Image _below = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        Ui.Image("ui/fade-above").Wide().Height(Height).Top(-1).Out(out _above).Wake(Object);
        Ui.Image("ui/fade-below").Wide().Height(Height).Bottom(-1).Out(out _below).Wake(Object);
        (_above.KeepsAspect, _below.KeepsAspect) = (false, false);
        Fade();
    }

    protected override void OnLateUpdate() => Fade();

    private void Fade()
    {
        var content = _list.Content!;
        var hiddenAbove = content.AnchoredPosition.Y;
        Show(_above, PaperAbove, hiddenAbove);
        Show(_below, PaperBelow, content.Size.Y - Object.Get<Rectangle>()!.Size.Y - hiddenAbove);
    }

    /// <summary>
    /// With 28 units hidden, the strip is half opaque (28 / 56). The clamp keeps it at 1 beyond 56
    /// and at 0 when the distance is negative.
    /// </summary>
    private static void Show(Image edge, Color paper, float hidden) => edge.Color = paper.WithAlpha(Math.Clamp(hidden / Height, 0, 1));
}
