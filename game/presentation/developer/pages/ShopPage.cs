using System.Diagnostics;
using Newtonsoft.Json.Linq;
using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated shop and manages the player's purchases there, for example by approving or cancelling them.</summary>
internal sealed class ShopPage : DeveloperPage
{
    private const string ScreeningPath = "/iap/screen";
    private const int BlockedVerdict = 1;
    private const int NoResponseVerdict = 2;
    private static readonly string[] VerdictCaptions = ["Allowed", "Blocked", "No response"];

    /// <summary>The choices for when to kill the game: never, or at a <see cref="PurchaseStage"/>, in the order of its values.</summary>
    private static readonly string[] KillStageCaptions =
    [
        "Never",
        "Payment received",
        "Owed goods stored",
        "Goods delivered",
        "Owed goods deleted",
        "Everything saved",
        "Purchase confirmed",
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
            yield return Ui.PlainText("This device has a real shop.");
            yield break;
        }

        Guard.FireAndForget(LoadVerdict());
        yield return Ui.Heading("Simulated shop");
        yield return Ui.Setting("Open", () => !shop.IsClosed, isOpen => shop.IsClosed = !isOpen);
        if (PlatformServices.OnlineServices is SimulatedOnlineServices services)
        {
            yield return Ui.Setting(
                "Online services reachable", () => !services.AreUnreachable, areReachable => services.AreUnreachable = !areReachable);
        }

        yield return Ui.Setting("Purchases are", VerdictCaptions, () => _verdict, SetVerdict);
        yield return Ui.PlainText("The game checks these settings only once. Restart it after a change.");
        yield return Ui.Setting("Kill the game at", KillStageCaptions, _killStage, SetKillStage);

        yield return Ui.Heading("Purchases");
        if (shop.Purchases.Count == 0)
        {
            yield return Ui.PlainText("There are no purchases yet.");
        }

        foreach (var purchase in shop.Purchases)
        {
            yield return Ui.PlainText($"{purchase.ProductId}, {purchase.Date.ToLocalTime():d MMMM, HH:mm}: {Describe(purchase)}");
            yield return Ui.Buttons(3, [.. GetActions(shop, purchase)]);
        }

        yield return Ui.Buttons(3, ("Refresh", () => Rebuild(scrollToTop: false)));
    }

    private static string Describe(ShopPurchase purchase) => purchase switch
    {
        { State: ShopPurchaseState.Deferred } => "waiting for the family's approval",
        { State: ShopPurchaseState.Unconfirmed } => "paid, but not confirmed by the game",
        { CancelDate: not null } => "cancelled",
        _ => "completed",
    };

    private IEnumerable<(string Caption, Action Run)> GetActions(SimulatedShop shop, ShopPurchase purchase)
    {
        if (purchase.State == ShopPurchaseState.Deferred)
        {
            yield return ("Approve", () => ChangePurchase(() => shop.Approve(purchase)));
            yield return ("Reject", () => ChangePurchase(() => shop.Remove(purchase)));
            yield break;
        }

        yield return ("Refund", () => ChangePurchase(() => shop.Remove(purchase)));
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

    private void SetKillStage(int index)
    {
        _killStage = index;
        _cancelKill?.Invoke();
        _cancelKill = null;
        if (index > 0)
        {
            // The first choice is "Never", which is not a stage.
            var stage = (PurchaseStage)(index - 1);
            _cancelKill = PurchaseWatch.RunAtStage(stage, Process.GetCurrentProcess().Kill);
        }
    }

    /// <summary>Reads whether the backend allows the player to buy. It may have been set in an earlier run.</summary>
    private async Task LoadVerdict()
    {
        var faults = await BackendControl.Send(HttpMethod.Get, "faults");
        if (faults == null)
        {
            return;
        }

        var screenings = await BackendControl.Send(HttpMethod.Get, "records/screenings");
        if (screenings == null)
        {
            return;
        }

        if (faults.Any(static fault => (string?)fault["Address"] == ScreeningPath))
        {
            _verdict = NoResponseVerdict;
        }
        else
        {
            _verdict = screenings.Any(IsBlocked) ? BlockedVerdict : 0;
        }
    }

    private static bool IsBlocked(JToken screening) =>
        (string?)screening["id"] == PlayerId && (string?)screening["value"]!["Result"] == "blocked";

    private void SetVerdict(int verdict)
    {
        var previousVerdict = _verdict;
        _verdict = verdict;
        var screening = new { Result = verdict == BlockedVerdict ? "blocked" : "allowed", Blocked = Array.Empty<string>() };
        _ = BackendControl.Send(HttpMethod.Put, $"records/screenings/{PlayerId}?owner={PlayerId}", screening);
        if (verdict == NoResponseVerdict)
        {
            _ = BackendControl.Send(HttpMethod.Post, "faults", new { kind = "Silent", address = ScreeningPath });
        }
        else if (previousVerdict == NoResponseVerdict)
        {
            _ = BackendControl.Send(HttpMethod.Delete, "faults");
        }
    }
}
