namespace Backend;

/// <summary>An error of the identity service, with a category such as "qis.token.invalid".</summary>
internal sealed class IdentityException(string category, string message, object? detail = null) : Exception(message)
{
    public string Category => category;

    /// <summary>
    /// Data that helps the client to resolve the error, such as the ID of the account to which a login belongs. Null if there is none.
    /// </summary>
    public object? Detail => detail;

    /// <summary>Creates the error for a login that belongs to another account. The client can offer to switch to that account.</summary>
    public static IdentityException LoginTaken(string category, GameAccount? owner) =>
        new(category, "The login belongs to another account.", owner == null ? null : new { game_account_id = $"{owner.Id}" });

    public static IdentityException AccountNotFound() => new("qis.account.accountNotFound", "The account does not exist.");

    public static IdentityException InvalidInstallation() =>
        new("qis.auth.invalidAccountCredentials", "The credentials of the installation are invalid.");

    public static IdentityException MissingValue(string member) => new("qis.request.malformed", $"'{member}' is missing.");
}
