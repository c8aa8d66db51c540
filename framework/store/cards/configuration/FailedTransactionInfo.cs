namespace Quenza.Nexo.IAP;

/// <summary>A purchase that was cancelled, refused or has failed.</summary>
public class FailedTransactionInfo
{
    /// <summary>A value of <see cref="PurchaseErrorType"/>, or another payment error code.</summary>
    public int errorCode;

    public string? errorMessage;

    public string? productId;
}
