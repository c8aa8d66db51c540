namespace Outside.Cards;

/// <summary>
/// The result codes of the payment plug-in. The code <see cref="None"/> means that the player has confirmed the purchase, and that the game
/// must now ask its server to charge the player.
/// </summary>
internal enum PaymentResultCode
{
    None = 0,
    Cancelled = 20000,
    Declined = 20001,

    /// <summary>The purchase is complete, because the plug-in has already requested the payment from the server.</summary>
    CompletedByPlugin = 20002,
    NetworkError = 20003,
    DebitCardNotAccepted = 29024,
}
