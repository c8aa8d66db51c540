/*
 * Composes the sea from one still sprite of water and two wave patterns that drift over it. Build
 * assembles the tree, and both patterns come from CreateWaves, so they differ only in sprite,
 * spacing, speed and fade period.
 */
using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the water around the island, which is large enough for a window of any shape.</summary>
internal static class Sea
{
    /// <summary>
    /// The water and both wave objects share the Background layer. The waves have order 0 there, so
    /// -1 keeps the water behind them.
    /// </summary>
    private const int BelowWaves = -1;
    private static readonly Vector2 WaterSize = new(400);

    public static WorldObjectBuilder Build() => WorldObject.Empty("sea").Children(
        WorldObject.Sprite("world/water").With<SpriteRenderer>(static water => water.Size = WaterSize)
            .Order(BelowWaves, SortingLayers.Background),
        WorldObject.Empty("waves").With(LargeWaves()).Order(0, SortingLayers.Background),
        WorldObject.Empty("small waves").With(SmallWaves()).Order(0, SortingLayers.Background));

    public static DriftingPattern LargeWaves() =>
        CreateWaves("world/ripple", spacing: new Vector2(4.2f, 2.6f), speed: 0.16f, fadePeriod: 9);

    public static DriftingPattern SmallWaves() =>
        CreateWaves("world/ripple-small", spacing: new Vector2(3.1f, 1.9f), speed: 0.1f, fadePeriod: 7);

    /// <summary>
    /// The speed becomes the X component of the velocity and Y stays 0, so the waves drift sideways
    /// only.
    /// </summary>
    private static DriftingPattern CreateWaves(string sprite, Vector2 spacing, float speed, float fadePeriod) =>
        new() { Sprite = Ui.GetSprite(sprite), Spacing = spacing, Velocity = new Vector2(speed, 0), FadePeriod = fadePeriod };
}
