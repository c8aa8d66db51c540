namespace Outside.Cards;

/// <summary>
/// The result codes of the payment plug-in. If the code is <see cref="None"/>, the player has confirmed the purchase, and the game must
/// still request the payment from its server.
/// </summary>
internal enum PaymentResultCode
{
    None = 0,
    Cancelled = 20000,
    Declined = 20001,

    /// <summary>The payment is complete, because the plug-in has requested it from the server itself.</summary>
    CompletedByPlugin = 20002,
    NetworkError = 20003,
    DebitCardNotAccepted = 29024,
}
