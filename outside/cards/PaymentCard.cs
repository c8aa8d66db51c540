using System.Security.Cryptography;

namespace Outside.Cards;

/// <summary>What somebody can pay with. New ones are made up, so that nobody ever types a real number here.</summary>
/// <param name="Digits">The last four.</param>
/// <param name="Manner">Says what comes of it.</param>
internal sealed record PaymentCard(string Bank, string Digits, string Picture, string Manner)
{
    private const string Meadow = "Meadow Bank";
    private const string Barn = "Barn Credit";
    private const string Mill = "Mill Debit";

    public static PaymentCard Wallet { get; } = new("Phone wallet", "", "ui/card-purple", "Pays from the wallet of this phone.");

    /// <summary>New cards, one for each way in which a payment can end.</summary>
    public static IReadOnlyList<PaymentCard> Practice { get; } =
    [
        new(Meadow, "4242", "ui/card-green", "This card pays."),
        new(Barn, "3155", "ui/card-orange", "Its bank pays right here, before the game goes on.") { Code = PaymentCode.CompletedHere },
        new(Meadow, "0341", "ui/card-green", "This card is empty. The shop's server will refuse it."),
        new(Barn, "0002", "ui/card-orange", "This card is blocked. Its bank will decline.") { Code = PaymentCode.Declined },
        new(Mill, "0024", "ui/card-blue", "A debit card. They are not taken here.") { Code = PaymentCode.DebitCardRefused },
    ];

    /// <summary>By what the server knows a card that it keeps; none for any other.</summary>
    public string? Id { get; private init; }

    /// <summary>How the payment ends here; none when the program goes on with it.</summary>
    public PaymentCode Code { get; private init; }

    public string Caption => Digits.Length > 0 ? $"•••• {Digits}" : "";

    public static PaymentCard Kept(string bank, string digits, string id)
    {
        var card = Practice.FirstOrDefault(card => card.IsSame(bank, digits)) ?? new(bank, digits, "ui/card-blue", "");
        return card with { Id = id, Manner = $"You have paid with this card before. {(card.Code == PaymentCode.None ? "" : card.Manner)}" };
    }

    public bool IsSame(string bank, string digits) => (Bank, Digits) == (bank, digits);

    /// <summary>Stands for the card where the server takes the money; the number itself never leaves the sheet.</summary>
    public string CreateSource() => $"source_{Bank}_{Digits}_{RandomNumberGenerator.GetHexString(16, lowercase: true)}";
}
