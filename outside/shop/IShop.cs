namespace Outside.Shop;

public enum ShopAnswer
{
    Bought,

    /// <summary>Somebody else has to approve; the shop delivers later, or never.</summary>
    Waiting,
    Cancelled,
    AlreadyOwned,
    Failed,
}

/// <summary>A thing as the shop sells it here and now.</summary>
/// <param name="PriceText">With the sign of the currency.</param>
/// <param name="Currency">Three letters.</param>
public sealed record ShopOffer(string Id, string PriceText, string Currency);

/// <summary>The device's shop, in which people pay with real money. It answers in a later frame.</summary>
public interface IShop
{
    /// <summary>Told of what was paid earlier: approved in the meantime, restored, or never confirmed.</summary>
    event Action<string>? Delivered;

    /// <param name="answer">Gets what the shop has of the wanted things, or none when it is closed.</param>
    void Open(IReadOnlyList<string> wanted, Action<IReadOnlyList<ShopOffer>?> answer);

    void Buy(string id, Action<ShopAnswer> answer);

    /// <summary>The program has stored what was bought. Until then the shop delivers it again after each opening.</summary>
    void Confirm(string id);

    /// <summary>Delivers all lasting things again that the player has bought, and then answers whether it could.</summary>
    void Restore(Action<bool> answer);
}
