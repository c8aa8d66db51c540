namespace Quenza.Nexo.IAP;

/// <summary>A purchase that has failed, or has been cancelled or refused.</summary>
public class FailedTransactionInfo
{
    /// <summary>A value of <see cref="PurchaseErrorType"/>, or another payment error code.</summary>
    public int errorCode;

    public string? errorMessage;

    public string? productId;
}
