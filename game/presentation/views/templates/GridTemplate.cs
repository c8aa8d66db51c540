using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the island and the decorations in the water beside it.</summary>
internal static class GridTemplate
{
    private const int BelowTiles = -10;
    private const int AboveWaves = 1;

    public static SceneObject Build()
    {
        var grid = new GridViewController();
        return WorldObject.Empty("Grid").With(grid).Children(
            WorldObject.Sprite("world/island").Order(BelowTiles).StoreIn(out grid.island),
            WorldObject.Empty("locked").Hidden().StoreIn(out grid.LockedVisual).Children(
                WorldObject.Text("Locked", FarmTextStyles.Price).Order(BelowTiles + 1).StoreIn(out grid.lockedText)),
            WorldObject.Empty("unlocked").StoreIn(out grid.UnlockedVisual).Children(
                BuildShore("right shore", side: 1),
                BuildShore("left shore", side: -1)));
    }

    /// <summary>Builds the decorations at one end of the island.</summary>
    /// <param name="side">1 for the right end, -1 for the left end.</param>
    private static WorldObjectBuilder BuildShore(string name, int side) => WorldObject.Empty(name).With<Animator>(AddRockingAnimation).Children(
        BuildFloatingSprite("boat", side * 3.2f, -3.4f),
        BuildFloatingSprite("reeds", side * 1.9f, 3.6f),
        BuildFloatingSprite("lily", side * 1.7f, 2.9f),
        BuildFloatingSprite("lily", side * 2.4f, 3.8f).Scaled(0.75f));

    private static WorldObjectBuilder BuildFloatingSprite(string sprite, float x, float y) =>
        WorldObject.Sprite($"world/{sprite}").Named(sprite).At(x, y).Order(AboveWaves, SortingLayers.Background);

    /// <summary>Adds an animation that makes the boat rock.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static void AddRockingAnimation(Animator animator) => animator.Add("rocking", new Animation(seconds: 5)
        .Rotate("boat", (0, -3), (2.5f, 3), (5, -3))
        .Move("boat", (0, 0, 0), (1.25f, 0, 0.06f), (2.5f, 0, 0), (3.75f, 0, 0.06f), (5, 0, 0)));
}
