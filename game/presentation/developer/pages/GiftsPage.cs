/*
 * Lets a developer fill the backend with gifts and promo codes, then receive them through the
 * game's own gift service. The inputs that Build draws write into fields, and the handlers read
 * those fields when a button is pressed. Creating goes through BackendAdminClient; collecting,
 * redeeming and claiming go through the gift service. LoadGifts keeps the text of waiting gifts
 * current: it runs when the page is built, after a gift is created and after each reported outcome
 * of a collection.
 */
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

    /// <summary>
    /// A position in Products, so 0 stands for gold and higher values for the configured products
    /// in the order of their keys.
    /// </summary>
    private int _productIndex;
    private int _sourceIndex;
    private string _amount = "500";
    private string _promoCode = "HARVEST";
    /// <summary>
    /// Replaced as a whole by LoadGifts. It is empty until the first successful load.
    /// </summary>
    private string _waitingGifts = "";

    /// <summary>Collects gifts whenever the player returns to the game, or null if automatic collection is switched off.</summary>
    private CRMStateListenerService.Controller? _returnListener;

    public override string Name => "Gifts";

    /// <summary>
    /// Assembled anew on each access, so a gift uses the entry that is at _productIndex at the
    /// moment of the request.
    /// </summary>
    private static string[] Products => [GiftReceiver.GoldId, .. ConfigUtils.config.products.Keys];

    private static string PlayerId => GameServices.GetUserService().GetUserId();

    private static CRMStateListenerService ListenerService => ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();

    private string Source => Sources[_sourceIndex];

    public override IEnumerable<SceneObject?> Build()
    {
        // An iterator cannot await, so the request runs beside the construction of the page. The
        // live text below reads _waitingGifts through a lambda and can therefore show the result
        // when it arrives later.
        SafeInvoker.FireAndForget(LoadGifts());
        yield return Ui.Heading("Content");
        yield return Ui.Setting("Product", Products, _productIndex, index => _productIndex = index);
        yield return Ui.Setting("Amount", _amount, amount => _amount = amount);
        yield return Ui.Setting("Source", Sources, _sourceIndex, SetSource);

        yield return Ui.Heading("Gift");
        yield return Ui.Buttons(
            columnCount: 3, ("Create a gift", () => SafeInvoker.FireAndForget(CreateGift())), ("Collect now", CollectGifts));
        yield return Ui.Setting("Collect when the player returns", () => _returnListener != null, SetAutomaticCollection);
        yield return Ui.LiveText(() => _waitingGifts);

        yield return Ui.Heading("Promo code");
        yield return Ui.Setting("Code", _promoCode, code => _promoCode = code);
        yield return Ui.Buttons(
            columnCount: 3,
            ("Create the code", () => _ = CreateCode()),
            ("Redeem the code", RedeemCode),
            ("Claim the code", ClaimCode));
    }

    private void SetSource(int index)
    {
        // A listener is bound to the source it was registered with, so a new source ends automatic
        // collection. The developer has to switch it on again, and it then uses the new source.
        SetAutomaticCollection(false);
        _sourceIndex = index;
    }

    private async Task CreateGift()
    {
        if (!TryParseAmount(out var amount))
        {
            return;
        }

        // The same ID names the record in the path and appears in its content. A fresh one for
        // each press means that a new gift does not overwrite an earlier one.
        var giftId = Guid.NewGuid().ToString("n");
        var gift = new
        {
            id = giftId,
            product = Products[_productIndex],
            amount,
            sourceType = Source,
            status = CRMServiceConsts.Api.RedeemGiftStatus.Waiting,
        };
        await BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put, $"records/gifts/{giftId}?owner={PlayerId}", gift, "The gift was created.");
        await LoadGifts();
    }

    private async Task CreateCode()
    {
        if (!TryParseAmount(out var amount))
        {
            return;
        }

        // The code is free text and becomes part of the path, so it is escaped: "A/B" is sent as
        // "A%2FB" and does not add a path segment. Sending the same code again addresses the same
        // record.
        await BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put,
            $"records/codes/{Uri.EscapeDataString(_promoCode)}",
            new { product = Products[_productIndex], amount, sourceType = Source },
            "The code was created. Each player can use it once.");
    }

    private bool TryParseAmount(out int amount)
    {
        // Only digits with an optional leading sign pass: "500" and "-5" are accepted, while
        // "1,000", "1.5", " 500" and an empty text are refused, as are values outside the range of
        // int. The callers stop on false, before anything is sent.
        var isNumber = int.TryParse(_amount, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out amount);
        if (!isNumber)
        {
            DeveloperPanel.ShowMessage($"'{_amount}' is not a number.");
        }

        return isNumber;
    }

    /// <summary>
    /// Asks only for gifts from the selected source. Both outcomes reload the list through
    /// ShowOutcome.
    /// </summary>
    private void CollectGifts() => GameServices.GetGiftService().RedeemGift(
        () => ShowOutcome("The player has received the gifts."), () => ShowOutcome("The gifts could not be collected."), [Source]);

    private void RedeemCode() => GameServices.GetGiftService().RedeemPromoCode(
        _promoCode,
        static () => DeveloperPanel.ShowMessage("The player has received the content of the code."),
        static () => DeveloperPanel.ShowMessage("The code could not be redeemed."));

    /// <summary>
    /// Unlike RedeemCode, this passes the selected source along with the code and reports the
    /// service's error.
    /// </summary>
    private void ClaimCode() => GameServices.GetGiftService().ClaimPromoCode(
        _promoCode,
        static () => DeveloperPanel.ShowMessage("The player has received the content of the code."),
        static error => DeveloperPanel.ShowMessage($"The code could not be claimed: {error}"),
        Source);

    /// <summary>
    /// Switching off without a listener does nothing, which lets SetSource call this without
    /// checking first.
    /// </summary>
    private void SetAutomaticCollection(bool isOn)
    {
        if (isOn)
        {
            _returnListener = ListenerService.RegisterSourceType(Source, () => ShowOutcome("The game has collected waiting gifts."));
            _returnListener.Enable();
        }
        else if (_returnListener != null)
        {
            ListenerService.UnregisterSourceType(_returnListener.SourceType);
            _returnListener = null;
        }
    }

    private void ShowOutcome(string message)
    {
        DeveloperPanel.ShowMessage(message);
        SafeInvoker.FireAndForget(LoadGifts());
    }

    private async Task LoadGifts()
    {
        // A null answer leaves the previous text in place instead of claiming that no gifts are
        // waiting.
        var records = await BackendAdminClient.Send(HttpMethod.Get, "records/gifts");
        if (records != null)
        {
            var waitingGifts = records.Where(IsWaiting).Select(static record => DescribeGift(record["value"]!));
            _waitingGifts = string.Join('\n', waitingGifts.DefaultIfEmpty("No gifts are waiting."));
        }
    }

    /// <summary>
    /// Any status other than redeemed counts as waiting, including a missing one. Gifts of other
    /// players are left out, because the request returns records without filtering by owner.
    /// </summary>
    private static bool IsWaiting(JToken record) =>
        (string?)record["owner"] == PlayerId && (string?)record["value"]!["status"] != CRMServiceConsts.Api.RedeemGiftStatus.Redeemed;

    private static string DescribeGift(JToken gift) => $"{gift["amount"]} {gift["product"]} from {gift["sourceType"]}";
}
