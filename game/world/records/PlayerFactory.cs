using Nexo;

namespace Vrelworks.Orchado;

public static class PlayerFactory
{
    /// <summary>Creates a new player with the initial values from the data file.</summary>
    public static PlayerData CreateDefault()
    {
        var player = ConfigFactory.Read<PlayerData>("Data/player");
        player.crops = [];
        player.products = [];
        player.animals = [];
        player.orders = OrderProvider.newOrdersData();
        EngineConsole.Log($"Player Debug: {RecordJson.Write(player)}");
        return player;
    }
}
