using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The farm with all that runs it and answers to touches.</summary>
internal static class GameModule
{
    public const int AboveTiles = 6;

    public static SceneObject Build()
    {
        var marker = new DropMarker();
        return Thing.Empty("GameModule").With<GameController>().With<InputController>().Children(
            Thing.Empty("drop marker").With(marker).Children(
                Thing.Sprite("world/cell").Order(AboveTiles).Hidden().Out(out marker.target),
                Thing.Sprite("world/shadow").Order(AboveTiles).Hidden().Out(out marker.shadow)));
    }
}
