using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>
/// A user account with its single sign-on token, which lets the publisher's other apps on this device sign in the same player.
/// </summary>
/// <remarks><see cref="ToString"/> omits secrets.</remarks>
public sealed class SsoTokenInfo : IEquatable<SsoTokenInfo>
{
    private static readonly JsonMapping<SsoTokenInfo> Serializer = new JsonMapping<SsoTokenInfo>("SsoTokenInfo")
        .Custom(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader))
        .Custom(
            "sso_token", static record => record.SsoToken?.ToJson(), static (record, reader) => record.SsoToken = SsoToken.Parse(reader));

    public SsoTokenInfo()
    {
    }

    /// <summary>Creates a record. If an argument is null, logs an error and leaves the record empty.</summary>
    public SsoTokenInfo(UserAccount? userAccount, SsoToken? ssoToken)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(ssoToken, "ssoToken");
        checks.NotNull(userAccount, "userAccount");
        if (checks.IsSuccessful)
        {
            UserAccount = userAccount;
            SsoToken = ssoToken;
        }
    }

    public UserAccount? UserAccount { get; set; }

    public SsoToken? SsoToken { get; set; }

    public static SsoTokenInfo? Parse(string? jsonString) => Serializer.Read(jsonString);

    public static SsoTokenInfo? Parse(JsonReader reader) => Serializer.Read(reader);

    public JsonFragment ToJson() => Serializer.Write(this);

    public override string ToString() => new AccountDetails { UserAccount = UserAccount, SsoToken = SsoToken }.ToString();

    public bool Equals(SsoTokenInfo? other) =>
        other != null && Equals(UserAccount, other.UserAccount) && Equals(SsoToken, other.SsoToken);

    public override bool Equals(object? obj) => Equals(obj as SsoTokenInfo);

    public override int GetHashCode() => ((UserAccount?.GetHashCode() ?? 0) * 397) ^ (SsoToken?.GetHashCode() ?? 0);
}
