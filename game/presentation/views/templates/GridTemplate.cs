using Nexo;

namespace Vrelworks.Orchado;

internal static class GridTemplate
{
    private const int BelowTiles = -10;

    public static SceneObject Build()
    {
        var grid = new GridViewController();
        return Thing.Empty("Grid").With(grid).Children(
            Beyond().Out(out grid.islandBeyond),
            Thing.Sprite("world/island").Order(BelowTiles).Out(out grid.island),
            Thing.Empty("locked").Hidden().Out(out grid.LockedVisual).Children(
                Thing.Text("Locked", FarmLooks.Price).Order(BelowTiles + 1).Out(out grid.lockedText)),
            Thing.Empty("unlocked").Out(out grid.UnlockedVisual).Children(
                Thing.Empty("left"),
                Thing.Empty("middle")));
    }

    /// <summary>A window that is wider than the view shows the land beside it as if it lay under water.</summary>
    private static ThingPart Beyond()
    {
        var beyond = Thing.Sprite("world/island").Named("island beyond the view").Order(BelowTiles);
        beyond.Object.Layer = Drawing.SurroundLayer;
        return beyond;
    }
}
