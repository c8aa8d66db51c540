namespace Vrelworks.Orchado;

public static class GameFactory
{
    /// <summary>Loads the saved game, or creates the data of a new player.</summary>
    public static GameData Create()
    {
        var world = WorldUtils.Load();
        return new GameData { world = world, player = PlayerUtils.Load() };
    }
}
