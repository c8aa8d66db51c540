using System.Security.Cryptography;

namespace Outside.Cards;

/// <summary>A card or wallet with which the player can pay. All new cards are invented, so that nobody enters a real card number.</summary>
/// <param name="Digits">The last four digits.</param>
/// <param name="Manner">Explains to the player what happens if they pay with this card.</param>
internal sealed record PaymentCard(string Bank, string Digits, string Picture, string Manner)
{
    private const string Meadow = "Meadow Bank";
    private const string Barn = "Barn Credit";
    private const string Mill = "Mill Debit";

    public static PaymentCard Wallet { get; } = new("Phone wallet", "", "ui/card-purple", "Pays from the wallet of this phone.");

    /// <summary>Test cards, one for each possible result of a payment.</summary>
    public static IReadOnlyList<PaymentCard> Practice { get; } =
    [
        new(Meadow, "4242", "ui/card-green", "This card pays."),
        new(Barn, "3155", "ui/card-orange", "Its bank pays right here, before the game goes on.") { Code = PaymentCode.CompletedHere },
        new(Meadow, "0341", "ui/card-green", "This card is empty. The shop's server will refuse it."),
        new(Barn, "0002", "ui/card-orange", "This card is blocked. Its bank will decline.") { Code = PaymentCode.Declined },
        new(Mill, "0024", "ui/card-blue", "A debit card. They are not taken here.") { Code = PaymentCode.DebitCardRefused },
    ];

    /// <summary>The server's ID of a saved card, or null if the card is not saved.</summary>
    public string? Id { get; private init; }

    /// <summary>The result that the plug-in reports, or <see cref="PaymentCode.None"/> if the game completes the payment.</summary>
    public PaymentCode Code { get; private init; }

    public string Caption => Digits.Length > 0 ? $"•••• {Digits}" : "";

    public static PaymentCard Kept(string bank, string digits, string id)
    {
        var card = Practice.FirstOrDefault(card => card.IsSame(bank, digits)) ?? new(bank, digits, "ui/card-blue", "");
        var result = card.Code == PaymentCode.None ? "" : card.Manner;
        return card with { Id = id, Manner = $"You have paid with this card before. {result}" };
    }

    public bool IsSame(string bank, string digits) => (Bank, Digits) == (bank, digits);

    /// <summary>Returns a random ID that represents the card in requests to the server. The card number itself never leaves the payment panel.</summary>
    public string CreateSource() => $"source_{Bank}_{Digits}_{RandomNumberGenerator.GetHexString(16, lowercase: true)}";
}
