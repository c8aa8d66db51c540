using System.Security.Cryptography;

namespace Outside.Cards;

/// <summary>A card or wallet that the player can pay with. New cards are fictional, so that nobody enters a real card number.</summary>
/// <param name="Digits">The last four digits.</param>
/// <param name="Description">Explains to the player what happens if they pay with this card.</param>
internal sealed record PaymentCard(string Bank, string Digits, string ImageName, string Description)
{
    private const string MeadowBank = "Meadow Bank";
    private const string BarnCredit = "Barn Credit";
    private const string MillDebit = "Mill Debit";

    public static PaymentCard Wallet { get; } = new("Phone wallet", "", "ui/card-purple", "Pays with the wallet on this phone.");

    /// <summary>Test cards, one for each possible result of a payment.</summary>
    public static IReadOnlyList<PaymentCard> TestCards { get; } =
    [
        new(MeadowBank, "4242", "ui/card-green", "This card works."),
        new(BarnCredit, "3155", "ui/card-orange", "The bank completes the payment right here.")
        {
            ResultCode = PaymentResultCode.CompletedByPlugin,
        },
        new(MeadowBank, "0341", "ui/card-green", "This card has no money. The server will reject it."),
        new(BarnCredit, "0002", "ui/card-orange", "This card is blocked. The bank will decline it.")
        {
            ResultCode = PaymentResultCode.Declined,
        },
        new(MillDebit, "0024", "ui/card-blue", "Debit cards are not accepted here.")
        {
            ResultCode = PaymentResultCode.DebitCardNotAccepted,
        },
    ];

    /// <summary>The server's ID of the saved card, or null if the card is not saved on the server.</summary>
    public string? Id { get; private init; }

    /// <summary>
    /// The result of paying with this card. <see cref="PaymentResultCode.None"/> means that the game itself requests the payment from its
    /// server.
    /// </summary>
    public PaymentResultCode ResultCode { get; private init; }

    public string Caption => Digits.Length > 0 ? $"•••• {Digits}" : "";

    public static PaymentCard CreateSaved(string bank, string digits, string id)
    {
        var card = TestCards.FirstOrDefault(card => card.HasNumber(bank, digits)) ?? new(bank, digits, "ui/card-blue", "");
        var explanation = card.ResultCode == PaymentResultCode.None ? "" : card.Description;
        return card with { Id = id, Description = $"You have paid with this card before. {explanation}" };
    }

    public bool HasNumber(string bank, string digits) => (Bank, Digits) == (bank, digits);

    /// <summary>
    /// Returns a random ID that represents the card in requests to the server. The card number itself never leaves the payment panel.
    /// </summary>
    public string CreateSourceId() => $"source_{Bank}_{Digits}_{RandomNumberGenerator.GetHexString(16, lowercase: true)}";
}
