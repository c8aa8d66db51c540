using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The water around the island; it fills a window of any shape.</summary>
internal static class Sea
{
    private static readonly Vector2 WholeWindow = new(400);

    public static ThingPart Build() => Thing.Empty("sea").Children(
        Surrounding(Thing.Sprite("world/water").Tint(Color.White.WithAlpha(0.72f)).With<SpriteRenderer>(static water => water.Size = WholeWindow).Order(-1)),
        Waves("world/ripple", new Vector2(4.2f, 2.6f), 0.16f, 9),
        Waves("world/ripple-small", new Vector2(3.1f, 1.9f), 0.1f, 7));

    private static SceneObject Waves(string picture, Vector2 spacing, float drift, float breath) => Surrounding(Thing.Empty(picture).With(
        new DriftingPattern { Sprite = Ui.Picture(picture), Spacing = spacing, Drift = new Vector2(drift, 0), Breath = breath }));

    private static SceneObject Surrounding(ThingPart part)
    {
        part.Object.Layer = Drawing.SurroundLayer;
        return part;
    }
}
