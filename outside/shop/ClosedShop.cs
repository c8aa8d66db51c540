using Nexo;

namespace Outside.Shop;

/// <summary>A desktop has no shop of its own, so nothing is sold there.</summary>
public sealed class ClosedShop : IShop
{
    public event Action<string>? Delivered
    {
        add { }
        remove { }
    }

    public void Open(IReadOnlyList<string> wanted, Action<IReadOnlyList<ShopOffer>?> answer) => MainThread.Post(() => answer(null));

    public void Buy(string id, Action<ShopAnswer> answer) => MainThread.Post(() => answer(ShopAnswer.Failed));

    public void Confirm(string id)
    {
    }

    public void Restore(Action<bool> answer) => MainThread.Post(() => answer(false));
}
