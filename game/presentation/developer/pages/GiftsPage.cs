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
    private string _waiting = "";
    private CRMStateListenerService.Controller? _atReturn;

    public override string Name => "Gifts";

    private static string[] Products => [GiftReceiver.GoldId, .. ConfigUtils.config.products.Keys];

    private static string Player => GameServices.GetUserService().GetUserId();

    private static CRMStateListenerService Listener => ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();

    private string Source => Sources[_source];

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(Read());
        yield return Ui.Heading("What the player gets");
        yield return Ui.Setting("Product", Products, _product, chosen => _product = chosen);
        yield return Ui.Setting("Amount", _amount, written => _amount = written);
        yield return Ui.Setting("From", Sources, _source, ChooseSource);

        yield return Ui.Heading("As a gift");
        yield return Ui.Actions(3, ("Give it", () => Guard.FireAndForget(Give())), ("Collect now", Collect));
        yield return Ui.Setting("Collect when the player returns", () => _atReturn != null, SetAtReturn);
        yield return Ui.Live(() => _waiting);

        yield return Ui.Heading("For a code");
        yield return Ui.Setting("Code", _code, written => _code = written);
        yield return Ui.Actions(3, ("Make the code", () => _ = MakeCode()), ("Redeem it", Redeem), ("Claim it", Claim));
    }

    private static void Tell(string outcome) => DeveloperPanel.Say(outcome);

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
        SetAtReturn(false);
        _source = chosen;
    }

    private async Task Give()
    {
        if (TryReadAmount(out var amount))
        {
            var id = Guid.NewGuid().ToString("n");
            var gift = new { id, product = Products[_product], amount, sourceType = Source, status = CRMServiceConsts.Api.RedeemGiftStatus.Waiting };
            await BackendControl.Move(HttpMethod.Put, $"records/gifts/{id}?owner={Player}", gift, "The gift waits for the player.");
            await Read();
        }
    }

    private async Task MakeCode()
    {
        if (TryReadAmount(out var amount))
        {
            await BackendControl.Move(
                HttpMethod.Put,
                $"records/codes/{Uri.EscapeDataString(_code)}",
                new { product = Products[_product], amount, sourceType = Source },
                "The code is good once for each player.");
        }
    }

    private void Collect() => GameServices.GetGifts().RedeemGift(() => End("The player has his gifts."), () => End("The gifts could not be collected."), [Source]);

    private void Redeem() => GameServices.GetGifts().RedeemPromoCode(
        _code, static () => Tell("The player has what the code is good for."), static () => Tell("The code could not be redeemed."));

    private void Claim() => GameServices.GetGifts().ClaimPromoCode(
        _code, static () => Tell("The player has what the code is good for."), static error => Tell($"The code could not be claimed: {error}"), Source);

    private void SetAtReturn(bool isOn)
    {
        if (isOn)
        {
            _atReturn = Listener.RegisterSourceType(Source, () => End("A collection has ended."));
            _atReturn.Enable();
        }
        else if (_atReturn != null)
        {
            Listener.UnregisterSourceType(_atReturn.SourceType);
            _atReturn = null;
        }
    }

    private void End(string outcome)
    {
        Tell(outcome);
        Guard.FireAndForget(Read());
    }

    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, "records/gifts") is { } gifts)
        {
            var waiting = gifts.Where(static gift => (string?)gift["owner"] == Player && (string?)gift["value"]!["status"] != CRMServiceConsts.Api.RedeemGiftStatus.Redeemed);
            _waiting = string.Join('\n', waiting.Select(static gift => gift["value"]!).Select(Describe).DefaultIfEmpty("No gift waits."));
        }
    }

    private static string Describe(JToken gift) => $"{gift["amount"]} {gift["product"]} from {gift["sourceType"]}";
}
