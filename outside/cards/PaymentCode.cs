namespace Outside.Cards;

/// <summary>How the plug-in says that a program has nothing left to pay.</summary>
internal enum PaymentCode
{
    None = 0,
    Cancelled = 20000,
    Declined = 20001,

    /// <summary>The plug-in has paid by itself.</summary>
    CompletedHere = 20002,
    NetworkError = 20003,
    DebitCardRefused = 29024,
}
