using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The farm with all that runs it and answers to touches.</summary>
internal static class GameModule
{
    public static SceneObject Build() => Thing.Empty("GameModule").With<GameController>().With<InputController>();
}
