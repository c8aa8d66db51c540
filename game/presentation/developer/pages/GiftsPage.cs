using System.Globalization;
using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Services.CRM;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>Creates gifts and promo codes in the backend and redeems them in the game.</summary>
internal sealed class GiftsPage : DeveloperPage
{
    private static readonly string[] Sources =
    [
        CRMServiceConsts.SourceType.CSRedeem,
        CRMServiceConsts.SourceType.CSVIP,
        CRMServiceConsts.SourceType.MRPromo,
        CRMServiceConsts.SourceType.WebStore,
        CRMServiceConsts.SourceType.OfferWall,
        CRMServiceConsts.SourceType.MRBulk,
    ];

    private int _product;
    private int _source;
    private string _amount = "500";
    private string _code = "HARVEST";
    private string _waitingGifts = "";
    private CRMStateListenerService.Controller? _returnListener;

    public override string Name => "Gifts";

    private static string[] Products => [GiftReceiver.GoldId, .. ConfigUtils.config.products.Keys];

    private static string PlayerId => GameServices.GetUserService().GetUserId();

    private static CRMStateListenerService ListenerService => ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();

    private string Source => Sources[_source];

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(LoadGifts());
        yield return Ui.Heading("What the player gets");
        yield return Ui.Setting("Product", Products, _product, chosen => _product = chosen);
        yield return Ui.Setting("Amount", _amount, written => _amount = written);
        yield return Ui.Setting("From", Sources, _source, ChooseSource);

        yield return Ui.Heading("As a gift");
        yield return Ui.Buttons(3, ("Give it", () => Guard.FireAndForget(CreateGift())), ("Collect now", CollectGifts));
        yield return Ui.Setting("Collect when the player returns", () => _returnListener != null, SetCollectedOnReturn);
        yield return Ui.LiveText(() => _waitingGifts);

        yield return Ui.Heading("For a code");
        yield return Ui.Setting("Code", _code, written => _code = written);
        yield return Ui.Buttons(3, ("Make the code", () => _ = CreateCode()), ("Redeem it", RedeemCode), ("Claim it", ClaimCode));
    }

    private static void Tell(string outcome) => DeveloperPanel.ShowMessage(outcome);

    private bool TryReadAmount(out int amount)
    {
        var isNumber = int.TryParse(_amount, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out amount);
        if (!isNumber)
        {
            Tell($"'{_amount}' is no number.");
        }

        return isNumber;
    }

    private void ChooseSource(int chosen)
    {
        SetCollectedOnReturn(false);
        _source = chosen;
    }

    private async Task CreateGift()
    {
        if (TryReadAmount(out var amount))
        {
            var id = Guid.NewGuid().ToString("n");
            var gift = new { id, product = Products[_product], amount, sourceType = Source, status = CRMServiceConsts.Api.RedeemGiftStatus.Waiting };
            await BackendControl.SendAndConfirm(HttpMethod.Put, $"records/gifts/{id}?owner={PlayerId}", gift, "The gift waits for the player.");
            await LoadGifts();
        }
    }

    private async Task CreateCode()
    {
        if (TryReadAmount(out var amount))
        {
            await BackendControl.SendAndConfirm(
                HttpMethod.Put,
                $"records/codes/{Uri.EscapeDataString(_code)}",
                new { product = Products[_product], amount, sourceType = Source },
                "The code is good once for each player.");
        }
    }

    private void CollectGifts() => GameServices.GetGifts().RedeemGift(() => ShowOutcome("The player has his gifts."), () => ShowOutcome("The gifts could not be collected."), [Source]);

    private void RedeemCode() => GameServices.GetGifts().RedeemPromoCode(
        _code, static () => Tell("The player has what the code is good for."), static () => Tell("The code could not be redeemed."));

    private void ClaimCode() => GameServices.GetGifts().ClaimPromoCode(
        _code, static () => Tell("The player has what the code is good for."), static error => Tell($"The code could not be claimed: {error}"), Source);

    private void SetCollectedOnReturn(bool isOn)
    {
        if (isOn)
        {
            _returnListener = ListenerService.RegisterSourceType(Source, () => ShowOutcome("A collection has ended."));
            _returnListener.Enable();
        }
        else if (_returnListener != null)
        {
            ListenerService.UnregisterSourceType(_returnListener.SourceType);
            _returnListener = null;
        }
    }

    private void ShowOutcome(string outcome)
    {
        Tell(outcome);
        Guard.FireAndForget(LoadGifts());
    }

    private async Task LoadGifts()
    {
        if (await BackendControl.Send(HttpMethod.Get, "records/gifts") is { } gifts)
        {
            var waiting = gifts.Where(static gift => (string?)gift["owner"] == PlayerId && (string?)gift["value"]!["status"] != CRMServiceConsts.Api.RedeemGiftStatus.Redeemed);
            _waitingGifts = string.Join('\n', waiting.Select(static gift => gift["value"]!).Select(Describe).DefaultIfEmpty("No gift waits."));
        }
    }

    private static string Describe(JToken gift) => $"{gift["amount"]} {gift["product"]} from {gift["sourceType"]}";
}
