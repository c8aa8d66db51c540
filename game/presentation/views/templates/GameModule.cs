using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds the farm's root object, with its game and input controllers.</summary>
internal static class GameModule
{
    private const int AboveTiles = 6;

    /// <summary>The sorting order of the marker for large items, above everything else, including the item in the player's hand.</summary>
    private const int AboveEverything = 10000;

    public static SceneObject Build()
    {
        var marker = new DropMarker();
        return WorldObject.Empty("GameModule").With<GameController>().With<InputController>()
            .AdaptToWindow(static module => module.Object.Get<InputController>()!.cameraInputController?.UpdateForWindow()).Children(
            WorldObject.Empty("drop marker").With(marker).Children(
                WorldObject.Sprite("world/cell").Order(AboveTiles).Hidden().StoreIn(out marker.tileMarker),
                WorldObject.Sprite("world/footprint")
                    .Order(AboveEverything, SortingLayers.Foreground)
                    .Hidden()
                    .StoreIn(out marker.largeItemMarker),
                WorldObject.Sprite("world/shadow").Order(AboveTiles).Hidden().StoreIn(out marker.shadow)));
    }
}
