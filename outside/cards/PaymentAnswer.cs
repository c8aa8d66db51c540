namespace Outside.Cards;

/// <summary>What the status of an answer says about the player's money, to whoever has asked for it.</summary>
public static class PaymentAnswer
{
    /// <summary>Whether nothing was paid. Whoever is not let in, or has to wait, does not learn that.</summary>
    public static bool IsRefusal(int status) => status is < 500 and not (401 or 403 or 408 or 429);
}
