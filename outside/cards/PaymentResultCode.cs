namespace Outside.Cards;

/// <summary>The result codes of the payment plug-in. Only with <see cref="None"/>, the game must still complete the payment.</summary>
internal enum PaymentResultCode
{
    None = 0,
    Cancelled = 20000,
    Declined = 20001,

    /// <summary>The plug-in has completed the payment itself.</summary>
    CompletedByPlugin = 20002,
    NetworkError = 20003,
    DebitCardNotAccepted = 29024,
}
