using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The farm with all that runs it and answers to touches.</summary>
internal static class GameModule
{
    private const int AboveTiles = 6;

    /// <summary>Above everything, also above what the player holds.</summary>
    private const int AboveAll = 10000;

    public static SceneObject Build()
    {
        var marker = new DropMarker();
        return WorldObject.Empty("GameModule").With<GameController>().With<InputController>()
            .AdaptToWindow(static module => module.Object.Get<InputController>()!.cameraInputController?.UpdateForWindow()).Children(
            WorldObject.Empty("drop marker").With(marker).Children(
                WorldObject.Sprite("world/cell").Order(AboveTiles).Hidden().StoreIn(out marker.target),
                WorldObject.Sprite("world/footprint").Order(AboveAll, SortingLayers.Foreground).Hidden().StoreIn(out marker.footprint),
                WorldObject.Sprite("world/shadow").Order(AboveTiles).Hidden().StoreIn(out marker.shadow)));
    }
}
