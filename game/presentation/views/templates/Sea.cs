using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The water around the island; it fills a window of any shape.</summary>
internal static class Sea
{
    public static SceneObject Build()
    {
        var sea = Thing.Empty("sea").Children(
            Waves("world/ripple", new Vector2(4.2f, 2.6f), 0.16f, 9),
            Waves("world/ripple-small", new Vector2(3.1f, 1.9f), 0.1f, 7));
        return sea;
    }

    private static ThingPart Waves(string picture, Vector2 spacing, float drift, float breath)
    {
        var waves = Thing.Empty(picture).With(new DriftingPattern
        {
            Sprite = Ui.Picture(picture),
            Spacing = spacing,
            Drift = new Vector2(drift, 0),
            Breath = breath,
        });
        waves.Object.Layer = Drawing.SurroundLayer;
        return waves;
    }
}
