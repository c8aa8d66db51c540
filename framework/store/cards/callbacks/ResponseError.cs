namespace Quenza.Nexo.IAP;

/// <summary>Why the payment plug-in has no payment to tell of.</summary>
public class ResponseError
{
    public string? errorMessage = "";

    /// <summary>One of <see cref="PurchaseErrorType"/>, or a payment error.</summary>
    public int errorCode = -1;
}
