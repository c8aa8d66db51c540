/*
 * Combines six one-time particle bursts, which differ only in sprite and colour, under one scaled
 * parent that menus and world effects can share.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds confetti that flies up over a menu each time the menu opens.</summary>
internal static class Confetti
{
    private const int AboveMenus = 900;

    /// <summary>The number of UI units per world unit. Particles use world units.</summary>
    private const float UiUnitsPerWorldUnit = 100;

    /// <summary>
    /// The default scale suits a parent measured in UI units; EffectTemplates.BuildCelebration
    /// passes 1 because its particles already use world units.
    /// </summary>
    public static SceneObject Build(float scale = UiUnitsPerWorldUnit) => WorldObject.Empty("confetti").Scaled(scale).Children(
        BuildShower("particles/confetti-1", "#ff7466"),
        BuildShower("particles/confetti-2", "#66bdf2"),
        BuildShower("particles/confetti-3", "#fcdb52"),
        BuildShower("particles/confetti-4", "#9fdb5c"),
        BuildShower("particles/confetti-1", "#b79bff"),
        BuildShower("particles/star", "#ffffff"));

    private static WorldObjectBuilder BuildShower(string sprite, string color) => WorldObject.Particles(sprite, particles =>
    {
        // Without continuous emission or looping, the burst is the only source: 11 pieces per
        // shower, 66 in all.
        particles.EmissionRate = 0;
        particles.Loops = false;
        particles.BurstCount = 11;
        particles.EmissionArea = new(3, 1);
        particles.SpreadAngle = 110;
        particles.Speed = new(6, 13);
        particles.Gravity = 9;
        particles.Lifetime = new(2, 3);
        particles.Size = new(0.7f, 1.1f);
        particles.RotationSpeed = new(-300, 300);
        particles.StartColor = Color.Parse(color);
        // Times are fractions of a piece's life: one that lives 2 seconds is opaque from 0.1 to
        // 1.6 seconds.
        particles.AlphaOverLife = new Curve((0, 0), (0.05f, 1), (0.8f, 1), (1, 0));
    }).Order(AboveMenus, SortingLayers.Ui);
}
