namespace Quenza.Nexo.IAP;

/// <summary>
/// The reason why a purchase failed, with the codes that the payment plug-in and the server use. Payment errors start at 29000.
/// </summary>
public enum PurchaseErrorType
{
    Unknown = -1,
    Cancelled = 20000,
    Failed = 20001,

    /// <summary>Not an error: the plug-in has completed the payment itself.</summary>
    CompletedInApp = 20002,
    NetworkError = 20003,
    InitializeNullResponseError = 20100,
    InitializeScreenError = 20101,
    InitializeAuthError = 20102,
    InitializeAvailabilityError = 20103,
    DebitCardNotAllowedError = 29024,
}

public enum ConfigErrorType
{
    Unknown = -1,
    TokenNull = 1,
    AuthHeadersNull = 2,
}
