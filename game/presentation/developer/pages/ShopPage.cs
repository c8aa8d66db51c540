using System.Diagnostics;
using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated shop and manages the player's purchases there, for example by approving or cancelling them.</summary>
internal sealed class ShopPage : DeveloperPage
{
    private const string ScreeningPath = "/iap/screen";
    private static readonly string[] VerdictCaptions = ["Allowed", "Blocked", "No answer"];
    private static readonly string[] KillStageCaptions =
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
    private int _killStage;
    private Action? _cancelKill;

    public override string Name => "Shop";

    private static string PlayerId => GameServices.GetUserService().GetUserId();

    public override IEnumerable<SceneObject?> Build()
    {
        if (PlatformServices.Shop is not SimulatedShop shop)
        {
            yield return Ui.PlainText("This device has a shop of its own.");
            yield break;
        }

        Guard.FireAndForget(LoadVerdict());
        yield return Ui.Heading("Practice shop");
        yield return Ui.Setting("It is open", () => !shop.IsClosed, isOpen => shop.IsClosed = !isOpen);
        if (PlatformServices.OnlineServices is SimulatedOnlineServices services)
        {
            yield return Ui.Setting("Its online services answer", () => !services.AreUnreachable, areThere => services.AreUnreachable = !areThere);
        }

        yield return Ui.Setting("The player may buy", VerdictCaptions, () => _verdict, SetVerdict);
        yield return Ui.PlainText("The game asks for each of these only once in a run.");
        yield return Ui.Setting("The game dies when", KillStageCaptions, _killStage, SetKillStage);

        yield return Ui.Heading("Purchases");
        if (shop.Purchases.Count == 0)
        {
            yield return Ui.PlainText("Nobody has bought anything yet.");
        }

        foreach (var purchase in shop.Purchases)
        {
            yield return Ui.PlainText($"{purchase.ProductId}, {purchase.Date.ToLocalTime():d MMMM, HH:mm}: {Describe(purchase)}");
            yield return Ui.Buttons(3, [.. GetActions(shop, purchase)]);
        }

        yield return Ui.Buttons(3, ("Look again", () => Rebuild(scrollToTop: false)));
    }

    private static string Describe(ShopPurchase purchase) => purchase switch
    {
        { State: ShopPurchaseState.Deferred } => "waits for the family",
        { State: ShopPurchaseState.Unconfirmed } => "paid, and not confirmed by the game",
        { CancelDate: not null } => "cancelled",
        _ => "bought",
    };

    private IEnumerable<(string Caption, Action Run)> GetActions(SimulatedShop shop, ShopPurchase purchase)
    {
        if (purchase.State == ShopPurchaseState.Deferred)
        {
            yield return ("Approve", () => ChangePurchase(() => shop.Approve(purchase)));
            yield return ("Refuse", () => ChangePurchase(() => shop.Remove(purchase)));
            yield break;
        }

        yield return ("Take it back", () => ChangePurchase(() => shop.Remove(purchase)));
        if (purchase is { Kind: ShopArticleKind.Subscription, CancelDate: null })
        {
            yield return ("Cancel", () => ChangePurchase(() => shop.Cancel(purchase)));
        }
    }

    private void ChangePurchase(Action change)
    {
        change();
        Rebuild(scrollToTop: false);
    }

    private void SetKillStage(int chosen)
    {
        _killStage = chosen;
        _cancelKill?.Invoke();
        _cancelKill = chosen == 0 ? null : PurchaseWatch.RunAtStage((PurchaseStage)(chosen - 1), Process.GetCurrentProcess().Kill);
    }

    /// <summary>Reads whether the backend allows the player to buy. It may have been set in an earlier run.</summary>
    private async Task LoadVerdict()
    {
        if (await BackendControl.Send(HttpMethod.Get, "faults") is { } faults && await BackendControl.Send(HttpMethod.Get, "records/screenings") is { } screenings)
        {
            _verdict = faults.Any(static fault => (string?)fault["Address"] == ScreeningPath) ? 2
                : screenings.Any(static screening => (string?)screening["id"] == PlayerId && (string?)screening["value"]!["Result"] == "blocked") ? 1
                : 0;
        }
    }

    private void SetVerdict(int chosen)
    {
        var wasSilent = _verdict == 2;
        _verdict = chosen;
        _ = BackendControl.Send(HttpMethod.Put, $"records/screenings/{PlayerId}?owner={PlayerId}", new
        {
            Result = chosen == 1 ? "blocked" : "allowed",
            Blocked = Array.Empty<string>(),
        });
        if (chosen == 2)
        {
            _ = BackendControl.Send(HttpMethod.Post, "faults", new { kind = "Silent", address = ScreeningPath });
        }
        else if (wasSilent)
        {
            _ = BackendControl.Send(HttpMethod.Delete, "faults");
        }
    }
}
