/*
 * Offers a product for payment and hands exactly one kind of result, a PaymentOutcome, to the
 * callback from the constructor. Build creates the controls and has to run before anything reads
 * them; if the product is free, it skips the cards, and _chosen and _keeps remain null. Choose
 * records the card that the player clicks, and its code decides in Pay what happens: the game
 * receives the details for its server, PayHere sends the payment directly, or a refusal is
 * simulated. Cancelling and all of these paths lead to End, which completes the data.
 */
using System.Text.Json.Nodes;
using Kit;
using Nexo;

namespace Outside.Cards;

/// <summary>Where the player chooses how to pay. The game rests below it and learns no more than it has to.</summary>
internal sealed class PaymentSheet
{
    private const float Width = 980;
    private const int Columns = 3;
    private const float CardHeight = 180;
    private const string Cancelled = "The player has cancelled the payment.";

    private static readonly BoxStyle ProductCard = Styles.Card with { Padding = new Insets(34, 40, 34, 26) };

    private readonly PaymentRequest _request;
    private readonly Action<PaymentOutcome> _end;
    private readonly Dialog _dialog;
    /// <summary>
    /// Filled by BuildCard while the grid is created, and read by Choose to show the frame of one
    /// card and hide the others.
    /// </summary>
    private readonly List<(PaymentCard Card, Image Frame)> _cards = [];
    /// <summary>
    /// Remains null for a free product, which Pay and DescribePayment have to allow for.
    /// </summary>
    private PaymentCard? _chosen;
    private Label _manner = null!;
    private SceneObject _keeping = null!;
    /// <summary>
    /// Created together with the cards, so it must not be read for a free product.
    /// </summary>
    private Toggle _keeps = null!;
    private TextField _email = null!;

    public PaymentSheet(PaymentRequest request, Action<PaymentOutcome> end)
    {
        (_request, _end) = (request, end);
        // The callback reads _end only when the player cancels, and reports the cancellation
        // through End.
        _dialog = new Dialog("Payment", Width) { OnCancel = () => End(PaymentCode.Cancelled, Cancelled), FocusesFirstField = false };
    }

    /// <summary>Where the receipt goes, without blanks that were pasted along; none when the player wants none.</summary>
    private string? Email => _email.Text.Trim() is { Length: > 0 } address ? address : null;

    public UiBuilder Build()
    {
        var sheet = _dialog.Build(
            Ui.Badge("Practice cards: no money is taken"),
            BuildProduct(),
            _request.IsFree ? null : BuildCards(),
            Ui.Row(gap: 20).FillWidth().Children(
                Ui.Text("Receipt to", Styles.Body),
                Ui.Field("your e-mail, if you like", out _email).Grow()),
            Ui.DialogButtons(
                Ui.Button("Cancel", Styles.Wood).OnClick(_dialog.Cancel),
                Ui.Button(_request.IsFree ? "Take it for free" : $"Pay {_request.Total}", Styles.Green).OnClick(Pay)),
            _request.IsFree ? null : Ui.Row(gap: 14).Children(
                Ui.Image("ui/lock").Size(44, 44),
                Ui.Text("The game never sees your card.", Styles.Small)));
        // Has to follow the call above, in which Ui.Field assigns _email.
        _email.Text = _request.Email;

        // Enter behind the address shall not pay.
        _email.Submitted += static _ => { };
        return sheet;
    }

    /// <summary>
    /// Makes a text that takes the full width, wraps and is aligned left, for names and
    /// descriptions of any length.
    /// </summary>
    private static UiBuilder Line(string text, TextStyle look) =>
        Ui.Text(text, look).FillWidth().With<Label>(static label => (label.Wraps, label.Alignment) = (true, TextAlignment.Left));

    private UiBuilder BuildProduct() => Ui.Box("product", ProductCard).FillWidth().Row(gap: 24).Children(
        Ui.Column(gap: 4).Grow().Children(
            Line(_request.Name, Styles.Headline),
            _request.Description.Length > 0 ? Line(_request.Description, Styles.Small) : null),
        Ui.Column().Children(
            Ui.Text(_request.IsFree ? "Free" : _request.Total, Styles.Number),
            _request.Tax == null ? null : Ui.Text($"including {_request.Tax} tax", Styles.Small)));

    private UiBuilder BuildCards()
    {
        // Reads the saved cards once, because the request may create them anew whenever they are
        // enumerated.
        var kept = _request.Cards.ToArray();
        // A practice card is dropped if a saved card has the same bank and digits, so the player
        // sees it only once.
        var fresh = PaymentCard.Practice.Where(card => !kept.Any(known => known.IsSame(card.Bank, card.Digits)));
        // The order matters, because the first card is preselected: saved cards, practice cards,
        // then the wallet if the request allows it.
        PaymentCard[] cards = [.. kept, .. fresh, .. _request.TakesWallets ? [PaymentCard.Wallet] : Array.Empty<PaymentCard>()];
        var part = Ui.Column(gap: 14).FillWidth().Children(
            Line("Pay with", Styles.Body),
            Ui.Box("cards").FillWidth().Grid(Columns, CardHeight, 20).Children([.. cards.Select(BuildCard)]),
            Ui.Text("", Styles.Small).Height(46).StoreIn(out _manner),
            Ui.Box("keeping").FillWidth().Column().StoreIn(out _keeping).Children(
                Ui.Switch("Keep this card for next time", out _keeps)));
        // Choose needs the label, the box and the frames, which exist only after the expression
        // above. It also needs at least one card.
        Choose(cards[0]);
        return part;
    }

    private SceneObject? BuildCard(PaymentCard card)
    {
        // Only a card with an ID is marked as kept, which distinguishes saved cards from practice
        // cards by name.
        var name = $"{card.Bank} {card.Digits}{(card.Id == null ? "" : ", kept")}";
        var part = Ui.Image(card.Picture).Named(name).OnClick(() => Choose(card)).Children(
            Ui.Text(card.Bank, Styles.Tag with { Size = 26 }).FontSizeInWideWindow(Styles.MinSizeInWideWindow).TopLeft(24, 22),
            Ui.Text(card.Caption, Styles.Tag with { Size = 28 }).FontSizeInWideWindow(Styles.MinSizeInWideWindow).BottomRight(24, 24),
            Ui.Image("ui/card-chosen").Fill(sides: -20, top: -20, bottom: -20).StoreIn(out Image frame));
        _cards.Add((card, frame));
        return part;
    }

    private void Choose(PaymentCard card)
    {
        _chosen = card;
        _manner.Text = card.Manner;
        // Keeping is offered only for a card that has no ID yet and is not the wallet. The switch
        // keeps its state while it is hidden.
        _keeping.SetActive(card.Id == null && card != PaymentCard.Wallet);
        foreach (var (other, frame) in _cards)
        {
            frame.Object.SetActive(other == card);
        }
    }

    private void Pay()
    {
        // Without an address, Email is null and the comparison is false, so the payment goes on.
        // With "anna", Contains returns false, the field is marked and the sheet stays open for a
        // correction.
        if (Email?.Contains('@', StringComparison.Ordinal) == false)
        {
            _email.IsInvalid = true;
            return;
        }

        // A free product has no chosen card and is treated like None, which leaves the request to
        // the game.
        switch (_chosen?.Code ?? PaymentCode.None)
        {
            case PaymentCode.None:
                _dialog.Close(() => End(PaymentCode.None, "", DescribePayment()));
                break;
            case PaymentCode.CompletedHere:
                // The task runs on without being awaited, and reports its result through End.
                _dialog.Close(() => Guard.FireAndForget(PayHere()));
                break;
            // Takes every code not handled above. Only Declined has its own message, so a further
            // code needs its own case to avoid the text about debit cards.
            case var code:
                _dialog.Close(() => End(code, code == PaymentCode.Declined ? "The bank has declined." : "Debit cards are not taken."));
                break;
        }
    }

    /// <summary>What the game needs to have the server take the money.</summary>
    private JsonObject DescribePayment()
    {
        var isWallet = _chosen == PaymentCard.Wallet;
        // The vendor is decided by the product first and by the card second, since a free product
        // has no card. Testing _chosen before _keeps avoids reading a switch that was never
        // created. A saved card is identified by its ID, any other by a source that is created
        // here.
        return new JsonObject
        {
            ["email"] = Email,
            ["vendor"] = _request.IsFree ? PaymentRequest.Free : isWallet ? PaymentRequest.Wallet : "STRIPE",
            ["isUsingSavedCard"] = _chosen?.Id != null,
            ["shouldSaveCard"] = _chosen != null && !isWallet && _keeps.IsOn,
            ["intentId"] = isWallet ? _chosen!.CreateSource() : null,
            ["id"] = _chosen?.Id ?? _chosen?.CreateSource(),
        };
    }

    /// <summary>Nobody can leave while the money is on its way.</summary>
    private async Task PayHere()
    {
        // Pay calls this method only if the chosen card has the code CompletedHere, so _chosen is
        // not null.
        var bank = new Dialog(_chosen!.Bank);
        bank.Show(Ui.Text($"Your bank is paying {_request.Total}.", Styles.Body).Wrap(760), Ui.WaitingAnimation());
        // The nodes from the request body already have a parent, and adding them to a second
        // object would throw, so they are cloned. Whether the card has an ID decides which of
        // card_to_charge and payment_source_id is filled, and keeps a hidden switch from saving a
        // card again.
        var (code, transaction) = await DirectPayment.Pay(_request, new JsonObject
        {
            ["device"] = _request.Body?["device"]?.DeepClone(),
            ["client_id"] = _request.Body?["client_id"]?.DeepClone(),
            ["product_id"] = _request.ProductId,
            ["request_id"] = _request.RequestId,
            ["save_card"] = _chosen.Id == null && _keeps.IsOn,
            ["vendor"] = "STRIPE",
            ["card_to_charge"] = _chosen.Id,
            ["payment_source_id"] = _chosen.Id == null ? _chosen.CreateSource() : null,
            ["receipt_email"] = Email,
        });
        // The message is empty only on success. Without a transaction, the entry is still present,
        // but null.
        bank.Close(() => End(
            code,
            code == PaymentCode.CompletedHere ? "" : "The payment did not come about.",
            new JsonObject { ["transaction"] = transaction == null ? null : new JsonObject { ["transaction_identifier"] = transaction } }));
    }

    private void End(PaymentCode code, string message, JsonObject? data = null)
    {
        // Cancelled and refused payments pass no data, so an object is created here to hold the
        // two IDs.
        data ??= [];
        data["productId"] = _request.ProductId;
        data["requestId"] = _request.RequestId;
        _end(new PaymentOutcome(code, message, data));
    }
}
