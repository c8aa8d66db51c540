namespace Outside.Cards;

/// <summary>Interprets the HTTP status of a response to a payment request.</summary>
public static class PaymentResponse
{
    /// <summary>
    /// Whether the server has refused the payment, so that nothing was paid. After a status such as 401 or 429, the outcome is unknown.
    /// </summary>
    public static bool IsPaymentRefused(int status) => status is < 500 and not (401 or 403 or 408 or 429);
}
