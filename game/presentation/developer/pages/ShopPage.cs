using System.Diagnostics;
using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated shop and manages the player's purchases there, for example by approving or cancelling them.</summary>
internal sealed class ShopPage : DeveloperPage
{
    private const string Screening = "/iap/screen";
    private static readonly string[] Verdicts = ["Allowed", "Blocked", "No answer"];
    private static readonly string[] Moments =
    [
        "Never",
        "He has paid",
        "The debt is written down",
        "He has his goods",
        "The debt is struck out",
        "All is saved",
        "The shop is told",
    ];

    private int _verdict;
    private int _end;
    private Action? _spare;

    public override string Name => "Shop";

    private static string Player => GameServices.GetUserService().GetUserId();

    public override IEnumerable<SceneObject?> Build()
    {
        if (PlatformServices.Shop is not SimulatedShop shop)
        {
            yield return Ui.Plain("This device has a shop of its own.");
            yield break;
        }

        Guard.FireAndForget(Read());
        yield return Ui.Heading("Practice shop");
        yield return Ui.Setting("It is open", () => !shop.IsClosed, isOpen => shop.IsClosed = !isOpen);
        if (PlatformServices.OnlineServices is SimulatedOnlineServices services)
        {
            yield return Ui.Setting("Its online services answer", () => !services.AreUnreachable, areThere => services.AreUnreachable = !areThere);
        }

        yield return Ui.Setting("The player may buy", Verdicts, () => _verdict, Judge);
        yield return Ui.Plain("The game asks for each of these only once in a run.");
        yield return Ui.Setting("The game dies when", Moments, _end, End);

        yield return Ui.Heading("Purchases");
        if (shop.Purchases.Count == 0)
        {
            yield return Ui.Plain("Nobody has bought anything yet.");
        }

        foreach (var purchase in shop.Purchases)
        {
            yield return Ui.Plain($"{purchase.ProductId}, {purchase.Date.ToLocalTime():d MMMM, HH:mm}: {Describe(purchase)}");
            yield return Ui.Actions(3, [.. ActionsFor(shop, purchase)]);
        }

        yield return Ui.Actions(3, ("Look again", () => Renew(fromTop: false)));
    }

    private static string Describe(ShopPurchase purchase) => purchase switch
    {
        { State: ShopPurchaseState.Deferred } => "waits for the family",
        { State: ShopPurchaseState.Unconfirmed } => "paid, and not confirmed by the game",
        { CancelDate: not null } => "cancelled",
        _ => "bought",
    };

    private IEnumerable<(string Caption, Action Run)> ActionsFor(SimulatedShop shop, ShopPurchase purchase)
    {
        if (purchase.State == ShopPurchaseState.Deferred)
        {
            yield return ("Approve", () => Change(() => shop.Approve(purchase)));
            yield return ("Refuse", () => Change(() => shop.Remove(purchase)));
            yield break;
        }

        yield return ("Take it back", () => Change(() => shop.Remove(purchase)));
        if (purchase is { Kind: ShopArticleKind.Subscription, CancelDate: null })
        {
            yield return ("Cancel", () => Change(() => shop.Cancel(purchase)));
        }
    }

    private void Change(Action change)
    {
        change();
        Renew(fromTop: false);
    }

    private void End(int chosen)
    {
        _end = chosen;
        _spare?.Invoke();
        _spare = chosen == 0 ? null : PurchaseWatch.When((PurchaseMoment)(chosen - 1), Process.GetCurrentProcess().Kill);
    }

    /// <summary>Reads whether the backend allows the player to buy. It may have been set in an earlier run.</summary>
    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, "faults") is { } faults && await BackendControl.Ask(HttpMethod.Get, "records/screenings") is { } screenings)
        {
            _verdict = faults.Any(static fault => (string?)fault["Address"] == Screening) ? 2
                : screenings.Any(static screening => (string?)screening["id"] == Player && (string?)screening["value"]!["Result"] == "blocked") ? 1
                : 0;
        }
    }

    private void Judge(int chosen)
    {
        var wasSilent = _verdict == 2;
        _verdict = chosen;
        _ = BackendControl.Ask(HttpMethod.Put, $"records/screenings/{Player}?owner={Player}", new
        {
            Result = chosen == 1 ? "blocked" : "allowed",
            Blocked = Array.Empty<string>(),
        });
        if (chosen == 2)
        {
            _ = BackendControl.Ask(HttpMethod.Post, "faults", new { kind = "Silent", address = Screening });
        }
        else if (wasSilent)
        {
            _ = BackendControl.Ask(HttpMethod.Delete, "faults");
        }
    }
}
