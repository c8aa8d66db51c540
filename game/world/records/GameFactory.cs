namespace Vrelworks.Orchado;

public static class GameFactory
{
    /// <summary>The state of the game as it was saved, or that of a new player.</summary>
    public static GameData Create()
    {
        var world = WorldUtils.Load();
        return new GameData { world = world, player = PlayerUtils.Load() };
    }
}
