using System.Diagnostics;
using Newtonsoft.Json.Linq;
using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated shop and manages the player's purchases there, for example by approving or cancelling them.</summary>
internal sealed class ShopPage : DeveloperPage
{
    /// <summary>How the backend responds when the game asks whether the player may buy.</summary>
    private enum ScreeningOutcome
    {
        Allowed,
        Blocked,
        NoResponse,
    }

    private const string ScreeningPath = "/iap/screen";

    /// <summary>The captions of the <see cref="ScreeningOutcome"/> values, in the same order.</summary>
    private static readonly string[] ScreeningCaptions = ["Allowed", "Blocked", "No response"];

    /// <summary>
    /// The captions of the options that simulate a crash during a purchase: "Never", followed by one for each <see cref="PurchaseStage"/>
    /// at which the game can be killed, in the same order.
    /// </summary>
    private static readonly string[] KillOptionCaptions =
    [
        "Never",
        "Payment received",
        "Owed goods stored",
        "Goods delivered",
        "Owed goods deleted",
        "Everything saved",
        "Purchase confirmed",
    ];

    private ScreeningOutcome _screeningOutcome;
    private int _killOptionIndex;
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

        SafeInvoker.FireAndForget(LoadScreeningOutcome());
        yield return Ui.Heading("Simulated shop");
        yield return Ui.Setting("Open", () => !shop.IsClosed, isOpen => shop.IsClosed = !isOpen);
        if (PlatformServices.OnlineServices is SimulatedOnlineServices services)
        {
            yield return Ui.Setting(
                "Online services reachable", () => !services.AreUnreachable, areReachable => services.AreUnreachable = !areReachable);
        }

        yield return Ui.Setting("Purchase check", ScreeningCaptions, () => (int)_screeningOutcome, SetScreeningOutcome);
        yield return Ui.PlainText("The game checks these settings only once. Restart it after a change.");
        yield return Ui.Setting("Kill the game at", KillOptionCaptions, _killOptionIndex, SetKillOption);

        yield return Ui.Heading("Purchases");
        if (shop.Purchases.Count == 0)
        {
            yield return Ui.PlainText("There are no purchases yet.");
        }

        foreach (var purchase in shop.Purchases)
        {
            yield return Ui.PlainText($"{purchase.ProductId}, {purchase.Date.ToLocalTime():d MMMM, HH:mm}: {DescribeState(purchase)}");
            yield return Ui.Buttons(columnCount: 3, [.. GetPurchaseActions(shop, purchase)]);
        }

        yield return Ui.Buttons(columnCount: 3, ("Refresh", () => Rebuild(scrollToTop: false)));
    }

    private static string DescribeState(ShopPurchase purchase) => purchase switch
    {
        { State: ShopPurchaseState.Deferred } => "waiting for the family's approval",
        { State: ShopPurchaseState.Unconfirmed } => "paid, but not confirmed by the game",
        { CancelDate: not null } => "cancelled",
        _ => "completed",
    };

    /// <summary>
    /// Returns the buttons for a purchase. They do what a family member, the shop's support or the player could do, such as approving or
    /// refunding the purchase.
    /// </summary>
    private IEnumerable<(string Caption, Action Run)> GetPurchaseActions(SimulatedShop shop, ShopPurchase purchase)
    {
        if (purchase.State == ShopPurchaseState.Deferred)
        {
            yield return ("Approve", () => ChangePurchase(() => shop.Approve(purchase)));
            yield return ("Reject", () => ChangePurchase(() => shop.Remove(purchase)));
            yield break;
        }

        yield return ("Refund", () => ChangePurchase(() => shop.Remove(purchase)));
        if (purchase is { Kind: ShopProductKind.Subscription, CancelDate: null })
        {
            yield return ("Cancel", () => ChangePurchase(() => shop.Cancel(purchase)));
        }
    }

    private void ChangePurchase(Action change)
    {
        change();
        Rebuild(scrollToTop: false);
    }

    private void SetKillOption(int optionIndex)
    {
        _killOptionIndex = optionIndex;
        _cancelKill?.Invoke();
        _cancelKill = null;

        // The first choice is "Never", which is not a stage.
        var isNever = optionIndex == 0;
        if (!isNever)
        {
            var stage = (PurchaseStage)(optionIndex - 1);
            _cancelKill = PurchaseWatch.RunAtStage(stage, Process.GetCurrentProcess().Kill);
        }
    }

    /// <summary>
    /// Loads how the backend responds when the game asks whether the player may buy. This may have been set in an earlier run.
    /// </summary>
    private async Task LoadScreeningOutcome()
    {
        var faults = await BackendAdminClient.Send(HttpMethod.Get, "faults");
        if (faults == null)
        {
            return;
        }

        var screenings = await BackendAdminClient.Send(HttpMethod.Get, "records/screenings");
        if (screenings == null)
        {
            return;
        }

        var isScreeningUnanswered = faults.Any(static fault => (string?)fault["Address"] == ScreeningPath);
        if (isScreeningUnanswered)
        {
            _screeningOutcome = ScreeningOutcome.NoResponse;
        }
        else
        {
            _screeningOutcome = screenings.Any(IsBlocked) ? ScreeningOutcome.Blocked : ScreeningOutcome.Allowed;
        }
    }

    private static bool IsBlocked(JToken screening) =>
        (string?)screening["id"] == PlayerId && (string?)screening["value"]!["Result"] == "blocked";

    private void SetScreeningOutcome(int index)
    {
        _screeningOutcome = (ScreeningOutcome)index;
        SafeInvoker.FireAndForget(SaveScreening(_screeningOutcome));
    }

    private static async Task SaveScreening(ScreeningOutcome outcome)
    {
        var screening = new { Result = outcome == ScreeningOutcome.Blocked ? "blocked" : "allowed", Blocked = Array.Empty<string>() };
        await BackendAdminClient.Send(HttpMethod.Put, $"records/screenings/{PlayerId}?owner={PlayerId}", screening);
        if (outcome == ScreeningOutcome.NoResponse)
        {
            // A "Silent" fault keeps the backend from responding to requests to this address.
            await BackendAdminClient.Send(HttpMethod.Post, "faults", new { kind = "Silent", address = ScreeningPath });
        }
        else
        {
            await RemoveScreeningFaults();
        }
    }

    /// <summary>Removes the faults of the purchase check. Other faults, which were added on the page "Faults", stay active.</summary>
    private static async Task RemoveScreeningFaults()
    {
        var records = await BackendAdminClient.Send(HttpMethod.Get, "records/faults");
        foreach (var record in records?.Where(static record => (string?)record["value"]!["Address"] == ScreeningPath) ?? [])
        {
            await BackendAdminClient.Send(HttpMethod.Delete, $"records/faults/{Uri.EscapeDataString((string)record["id"]!)}");
        }
    }
}
