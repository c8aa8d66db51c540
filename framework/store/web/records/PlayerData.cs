namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>The game's view of the player, as the web store shows it.</summary>
public interface IPlayerDataProvider
{
    PlayerData GetPlayerData();
}

/// <param name="storeIso3CountryCode">The currency of the player's store, such as "EUR"; none when nobody knows it.</param>
public class PlayerData(string playerName, List<PlayerVirtualCurrencyData> playerVirtualCurrency, string? storeIso3CountryCode)
{
    public string PlayerName { get; } = playerName ?? throw new ArgumentNullException(nameof(playerName));

    public List<PlayerVirtualCurrencyData> VirtualCurrencies { get; } =
        playerVirtualCurrency ?? throw new ArgumentNullException(nameof(playerVirtualCurrency));

    public string? StoreIso3CurrencyCode => storeIso3CountryCode;
}

/// <summary>How much the player has of a currency of the game.</summary>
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
