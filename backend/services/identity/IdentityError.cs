namespace Backend;

/// <summary>Refuses an identity request by one of the service's own names, such as "qis.token.invalid".</summary>
internal sealed class IdentityError(string category, string message, object? detail = null) : Exception(message)
{
    public string Category => category;

    /// <summary>What the client needs to go on.</summary>
    public object? Detail => detail;

    /// <summary>Somebody else has this login; the client may offer to change over to him.</summary>
    public static IdentityError Taken(string category, GameAccount? owner) =>
        new(category, "The login belongs to somebody else.", owner == null ? null : new { game_account_id = $"{owner.Id}" });

    public static IdentityError NotFound() => new("qis.account.accountNotFound", "There is no such account.");

    public static IdentityError BadInstall() => new("qis.auth.invalidAccountCredentials", "This installation has no account.");

    public static IdentityError Missing(string member) => new("qis.request.malformed", $"'{member}' is missing.");
}
