namespace Outside.Cards;

/// <summary>Determines from the HTTP status of a response whether the server has refused a payment.</summary>
public static class PaymentStatusCodes
{
    /// <summary>Returns whether the server has refused the payment, which means that the player has not paid.</summary>
    /// <remarks>
    /// After a status such as 401 or 429, it is unknown whether the player has paid. The same applies to redirects, which come from the login
    /// page of a public network instead of the server.
    /// </remarks>
    public static bool IsPaymentRefused(int status) => status is < 300 or (>= 400 and < 500 and not (401 or 403 or 408 or 429));
}
