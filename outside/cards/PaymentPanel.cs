/*
 * Lets the player pay for a product or cancel, and reports the outcome through the callback given
 * to the constructor. Build must run first, because it creates the controls that the other methods
 * read; for a free product it leaves out the cards, so the selected card and the save switch stay
 * null. A click on a card goes to SelectCard, and Pay then branches on the result code of the
 * selected card. Either the game gets the payment details and charges the player itself, or
 * PayThroughPlugin sends the payment, or a simulated refusal is reported. These ways, like
 * cancelling, end in Finish.
 */
using System.Text.Json.Nodes;
using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Cards;

/// <summary>
/// The panel in which the player chooses how to pay, while the game is paused. The panel belongs to the payment plug-in, so the game never
/// receives a card number.
/// </summary>
internal sealed class PaymentPanel
{
    private const float Width = 980;
    private const int Columns = 3;
    private const float CardHeight = 180;
    private const string Cancelled = "The player has cancelled the payment.";

    private static readonly BoxStyle ProductCard = Styles.Card with { Padding = new Insets(34, 40, 34, 26) };

    private readonly PaymentRequest _request;
    private readonly Action<PaymentOutcome> _onFinished;
    private readonly Dialog _dialog;
    /// <summary>
    /// Pairs each card with its highlight frame. BuildCard adds the entries, and SelectCard goes
    /// through them to move the highlight.
    /// </summary>
    private readonly List<(PaymentCard Card, Image Frame)> _cardFrames = [];
    /// <summary>
    /// Null until BuildCards selects the first card, and throughout for a free product.
    /// </summary>
    private PaymentCard? _selectedCard;
    private Label _cardDescription = null!;
    private SceneObject _saveCardOption = null!;
    /// <summary>
    /// Assigned only if the cards are built, so code that also runs for free products must check
    /// _selectedCard before reading it.
    /// </summary>
    private Toggle _saveCardSwitch = null!;
    private TextField _emailField = null!;

    public PaymentPanel(PaymentRequest request, Action<PaymentOutcome> onFinished)
    {
        _request = request;
        _onFinished = onFinished;
        // Cancelling goes through Finish like the other endings, so the game gets an outcome in
        // this case too.
        _dialog = new Dialog("Payment", Width)
        {
            OnCancel = () => Finish(PaymentResultCode.Cancelled, Cancelled),
            FocusesFirstField = false,
        };
    }

    /// <summary>The trimmed e-mail address for the receipt, or null if the player does not want a receipt.</summary>
    private string? Email => _emailField.Text.Trim() is { Length: > 0 } address ? address : null;

    public UiBuilder Build()
    {
        var sheet = _dialog.Build(
            Ui.Badge("Simulated payment: no real money"),
            BuildProduct(),
            _request.IsFree ? null : BuildCards(),
            Ui.Row(gap: 20).FillWidth().Children(
                Ui.Text("Receipt to", Styles.Body),
                Ui.Field("e-mail address (optional)", out _emailField).Grow()),
            Ui.DialogButtons(
                Ui.Button("Cancel", Styles.Wood).OnClick(_dialog.Cancel),
                Ui.Button(_request.IsFree ? "Get it for free" : $"Pay {_request.Total}", Styles.Green).OnClick(Pay)),
            _request.IsFree ? null : Ui.Row(gap: 14).Children(
                Ui.Image("ui/lock").Size(44, 44),
                Ui.Text("The game never sees your card.", Styles.Small)));
        // The field exists only once the arguments of the call above have been evaluated, because
        // Ui.Field assigns it there.
        _emailField.Text = _request.Email;

        // Without a handler, the Enter key would press the default button and pay.
        _emailField.Submitted += static _ => { };
        return sheet;
    }

    /// <summary>
    /// Leaves out the description if it is empty, and the tax line if the request states no tax
    /// above zero.
    /// </summary>
    private UiBuilder BuildProduct() => Ui.Box("product", ProductCard).FillWidth().Row(gap: 24).Children(
        Ui.Column(gap: 4).Grow().Children(
            Ui.Paragraph(_request.Name, Styles.Headline),
            _request.Description.Length > 0 ? Ui.Paragraph(_request.Description, Styles.Small) : null),
        Ui.Column().Children(
            Ui.Text(_request.IsFree ? "Free" : _request.Total, Styles.Number),
            _request.Tax == null ? null : Ui.Text($"including {_request.Tax} tax", Styles.Small)));

    /// <summary>
    /// Lists the saved cards first, then the test cards, then the wallet. The first card in this
    /// order is preselected, so a saved card takes precedence.
    /// </summary>
    private UiBuilder BuildCards()
    {
        // SavedCards is a lazy query that creates its cards from the JSON on each enumeration. The
        // array fixes one set for both the comparison and the list below.
        var savedCards = _request.SavedCards.ToArray();
        // Leaves out a test card that the player has already saved, so that it is not offered
        // twice.
        var newCards = PaymentCard.TestCards.Where(card => !savedCards.Any(saved => saved.HasNumber(card.Bank, card.Digits)));
        List<PaymentCard> cards = [.. savedCards, .. newCards];
        if (_request.AcceptsWallets)
        {
            cards.Add(PaymentCard.Wallet);
        }

        var section = Ui.Column(gap: 14).FillWidth().Children(
            Ui.Paragraph("Pay with", Styles.Body),
            Ui.Box("cards").FillWidth().Grid(Columns, CardHeight, 20).Children([.. cards.Select(BuildCard)]),
            Ui.Text("", Styles.Small).Height(46).StoreIn(out _cardDescription),
            Ui.Box("keeping").FillWidth().Column().StoreIn(out _saveCardOption).Children(
                Ui.Switch("Save this card for next time", out _saveCardSwitch)));
        // Must come after the section is built, because SelectCard writes to the label, the save
        // option and the frames that are created there. The list must contain at least one card.
        SelectCard(cards[0]);
        return section;
    }

    private SceneObject? BuildCard(PaymentCard card)
    {
        var name = $"{card.Bank} {card.Digits}{(card.Id == null ? "" : ", kept")}";
        var cardImage = Ui.Image(card.ImageName).Named(name).OnClick(() => SelectCard(card)).Children(
            Ui.Text(card.Bank, Styles.Tag with { Size = 26 }).FontSizeInWideWindow(Styles.MinFontSizeInWideWindow).TopLeft(24, 22),
            Ui.Text(card.Caption, Styles.Tag with { Size = 28 }).FontSizeInWideWindow(Styles.MinFontSizeInWideWindow).BottomRight(24, 24),
            Ui.Image("ui/card-chosen").Fill(sides: -20, top: -20, bottom: -20).StoreIn(out Image frame));
        _cardFrames.Add((card, frame));
        return cardImage;
    }

    private void SelectCard(PaymentCard card)
    {
        _selectedCard = card;
        _cardDescription.Text = card.Description;
        // A card with an ID is already saved, and the wallet cannot be saved, so the option is
        // hidden for both. Nothing here resets the hidden switch.
        _saveCardOption.SetActive(card.Id == null && card != PaymentCard.Wallet);
        foreach (var (other, frame) in _cardFrames)
        {
            frame.Object.SetActive(other == card);
        }
    }

    private void Pay()
    {
        // An empty field makes Email null, and null == false is false, so the player can pay
        // without a receipt. The text "anna" has no @, so the field is marked and the dialog stays
        // open, while "anna@home" passes.
        if (Email?.Contains('@', StringComparison.Ordinal) == false)
        {
            _emailField.IsInvalid = true;
            return;
        }

        // No card is selected for a free product. It counts as None, so the game requests it from
        // its server.
        var code = _selectedCard?.ResultCode ?? PaymentResultCode.None;
        switch (code)
        {
            case PaymentResultCode.None:
                // The game requests the payment from its server.
                _dialog.Close(() => Finish(PaymentResultCode.None, message: "", DescribePayment()));
                break;
            case PaymentResultCode.CompletedByPlugin:
                // Nothing awaits this task. The game learns the result when PayThroughPlugin calls
                // Finish.
                _dialog.Close(() => SafeInvoker.FireAndForget(PayThroughPlugin()));
                break;
            case PaymentResultCode.Declined:
                _dialog.Close(() => Finish(code, "The bank has declined the payment."));
                break;
            case PaymentResultCode.DebitCardNotAccepted:
                _dialog.Close(() => Finish(code, "Debit cards are not accepted."));
                break;
            default:
                // Reached if a card has a code without a case above, such as NetworkError. A new
                // simulated result needs its own case.
                throw new InvalidOperationException($"The simulated result {code} is not supported.");
        }
    }

    /// <summary>
    /// Returns the player's payment details, such as the chosen card. The game sends them to its server to request the payment.
    /// </summary>
    private JsonObject DescribePayment()
    {
        var isWallet = _selectedCard == PaymentCard.Wallet;
        // For a free product, the check of _selectedCard comes before the switch is read, because
        // the switch does not exist then. The entry "id" holds the ID of a saved card, a source ID
        // for a card without one, or null if no card is selected.
        return new JsonObject
        {
            ["email"] = Email,
            ["vendor"] = GetVendor(isWallet),
            ["isUsingSavedCard"] = _selectedCard?.Id != null,
            ["shouldSaveCard"] = _selectedCard != null && !isWallet && _saveCardSwitch.IsOn,
            ["intentId"] = isWallet ? _selectedCard!.CreateSourceId() : null,
            ["id"] = _selectedCard?.Id ?? _selectedCard?.CreateSourceId(),
        };
    }

    /// <summary>
    /// IsFree is checked first, because a free product has no selected card and would otherwise be
    /// reported as a card payment.
    /// </summary>
    private string GetVendor(bool isWallet)
    {
        if (_request.IsFree)
        {
            return PaymentRequest.Free;
        }

        return isWallet ? PaymentRequest.Wallet : PaymentRequest.Card;
    }

    /// <summary>
    /// Requests the payment from the server without involving the game. The player cannot close the dialog in the meantime.
    /// </summary>
    private async Task PayThroughPlugin()
    {
        // Not null, because Pay comes here only for CompletedByPlugin and treats a missing card as
        // None.
        var card = _selectedCard!;
        var isSaved = card.Id != null;
        var progressDialog = new Dialog(card.Bank);
        progressDialog.Show(
            Ui.Text($"Your bank is processing the payment of {_request.Total}.", Styles.Body).Wrap(760),
            Ui.WaitingAnimation());
        // A JSON node can have only one parent, so the values from the request body are cloned. A
        // saved card is charged by its ID and a new one by a source ID, and the other entry is
        // null. Checking isSaved ignores a switch that was turned on before the player changed to
        // a saved card.
        var (resultCode, transactionId) = await DirectPayment.Pay(_request, new JsonObject
        {
            ["device"] = _request.Body?["device"]?.DeepClone(),
            ["client_id"] = _request.Body?["client_id"]?.DeepClone(),
            ["product_id"] = _request.ProductId,
            ["request_id"] = _request.RequestId,
            ["save_card"] = !isSaved && _saveCardSwitch.IsOn,
            ["vendor"] = PaymentRequest.Card,
            ["card_to_charge"] = card.Id,
            ["payment_source_id"] = isSaved ? null : card.CreateSourceId(),
            ["receipt_email"] = Email,
        });

        // CompletedByPlugin is the only code that counts as success here.
        var message = resultCode == PaymentResultCode.CompletedByPlugin ? "" : "The payment has failed.";
        var data = new JsonObject
        {
            ["transaction"] = transactionId == null ? null : new JsonObject { ["transaction_identifier"] = transactionId },
        };
        progressDialog.Close(() => Finish(resultCode, message, data));
    }

    /// <summary>
    /// Adds the product and request IDs to the data of each outcome, and creates the data first for
    /// callers that pass none, such as a cancelled payment.
    /// </summary>
    private void Finish(PaymentResultCode code, string message, JsonObject? data = null)
    {
        data ??= [];
        data["productId"] = _request.ProductId;
        data["requestId"] = _request.RequestId;
        _onFinished(new PaymentOutcome(code, message, data));
    }
}
