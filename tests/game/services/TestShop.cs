using Nexo;
using Outside.Shop;

namespace Game.Tests.Services;

/// <summary>A shop that has everything. Its customers answer as they are told.</summary>
internal sealed class TestShop : IShop
{
    public event Action<string>? Delivered;

    /// <summary>How the next purchases end.</summary>
    public ShopAnswer Answer { get; set; } = ShopAnswer.Bought;

    /// <summary>Answers a purchase when it is run; by default at once.</summary>
    public Action<Action> WhenAnswered { get; set; } = MainThread.Post;

    /// <summary>What the player has bought before, perhaps on another device.</summary>
    public List<string> Owned { get; } = [];

    /// <summary>What was paid and not yet confirmed by the game.</summary>
    public List<string> Paid { get; init; } = [];

    /// <summary>Runs when the player has paid and the game does not know it yet.</summary>
    public Action OnPaid { get; set; } = static () => { };

    public void Open(IReadOnlyList<string> wanted, Action<IReadOnlyList<ShopOffer>?> answer) => MainThread.Post(() =>
    {
        answer([.. wanted.Select(static id => new ShopOffer(id, "€ 2.49", "EUR"))]);
        Array.ForEach([.. Paid], Deliver);
    });

    public void Buy(string id, Action<ShopAnswer> answer)
    {
        var given = Answer;
        if (given == ShopAnswer.Bought)
        {
            Paid.Add(id);
            OnPaid();
        }

        WhenAnswered(() => answer(given));
    }

    public void Confirm(string id) => Paid.Remove(id);

    public void Restore(Action<bool> answer) => MainThread.Post(() =>
    {
        Owned.ForEach(Deliver);
        answer(true);
    });

    /// <summary>Lets a purchase go through that nobody waits for any more.</summary>
    public void Deliver(string id) => Delivered?.Invoke(id);
}
