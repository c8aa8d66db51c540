namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Provides the data about the player that the web store shows.</summary>
public interface IPlayerDataProvider
{
    PlayerData GetPlayerData();
}

/// <param name="storeIso3CountryCode">The currency of the player's store, for example "EUR", or null if it is unknown.</param>
public class PlayerData(string playerName, List<PlayerVirtualCurrencyData> playerVirtualCurrency, string? storeIso3CountryCode)
{
    public string PlayerName { get; } = playerName ?? throw new ArgumentNullException(nameof(playerName));

    public List<PlayerVirtualCurrencyData> VirtualCurrencies { get; } =
        playerVirtualCurrency ?? throw new ArgumentNullException(nameof(playerVirtualCurrency));

    public string? StoreIso3CurrencyCode => storeIso3CountryCode;
}

/// <summary>The player's balance in one of the game's currencies.</summary>
public class PlayerVirtualCurrencyData(string name, int quantity, string localizedName)
{
    public string Name { get; } = name ?? throw new ArgumentNullException(nameof(name));

    public int Quantity => quantity;

    public string LocalizedName { get; } = localizedName ?? throw new ArgumentNullException(nameof(localizedName));
}

public class PlayerVipVirtualCurrencyData(int quantity, string? localizedName = null)
    : PlayerVirtualCurrencyData(KeyName, quantity, localizedName ?? KeyName)
{
    private const string KeyName = "vip";
}
