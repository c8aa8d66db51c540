using Nexo;
using Outside.Shop;

namespace Game.Tests.Services;

/// <summary>A shop that has everything. Its customers answer as they are told.</summary>
internal sealed class TestShop : IShop
{
    public event Action<string>? Delivered;

    /// <summary>How the next purchases end.</summary>
    public ShopAnswer Answer { get; set; } = ShopAnswer.Bought;

    /// <summary>What the player has bought before, perhaps on another device.</summary>
    public List<string> Owned { get; } = [];

    public void Open(IReadOnlyList<string> wanted, Action<IReadOnlyList<ShopOffer>?> answer) =>
        MainThread.Post(() => answer([.. wanted.Select(static id => new ShopOffer(id, "€ 2.49", "EUR"))]));

    public void Buy(string id, Action<ShopAnswer> answer)
    {
        var given = Answer;
        MainThread.Post(() => answer(given));
    }

    public void Restore(Action<bool> answer) => MainThread.Post(() =>
    {
        Owned.ForEach(Deliver);
        answer(true);
    });

    /// <summary>Lets a purchase go through that nobody waits for any more.</summary>
    public void Deliver(string id) => Delivered?.Invoke(id);
}
