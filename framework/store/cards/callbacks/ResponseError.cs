namespace Quenza.Nexo.IAP;

/// <summary>An error that the payment plug-in has reported.</summary>
public class ResponseError
{
    public string? errorMessage = "";

    /// <summary>A value of <see cref="PurchaseErrorType"/>, or another payment error code.</summary>
    public int errorCode = -1;
}
