namespace Quenza.Nexo.IAP;

/// <summary>A purchase that did not come about.</summary>
public class FailedTransactionInfo
{
    /// <summary>One of <see cref="PurchaseErrorType"/>, or a payment error.</summary>
    public int errorCode;

    public string? errorMessage;

    public string? productId;
}
