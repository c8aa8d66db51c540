using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A person and the token with which other apps of the publisher on the device sign in as him. Its text holds no secret.</summary>
public sealed class SsoTokenInfo : IEquatable<SsoTokenInfo>
{
    private static readonly JsonMapping<SsoTokenInfo> Form = new JsonMapping<SsoTokenInfo>("SsoTokenInfo")
        .Custom(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader))
        .Custom("sso_token", static record => record.SsoToken?.ToJson(), static (record, reader) => record.SsoToken = SsoToken.Parse(reader));

    public SsoTokenInfo()
    {
    }

    /// <summary>One without either is reported and stays empty.</summary>
    public SsoTokenInfo(UserAccount? userAccount, SsoToken? ssoToken)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(ssoToken, "ssoToken");
        checks.NotNull(userAccount, "userAccount");
        if (checks.IsSuccessful)
        {
            (UserAccount, SsoToken) = (userAccount, ssoToken);
        }
    }

    public UserAccount? UserAccount { get; set; }

    public SsoToken? SsoToken { get; set; }

    public static SsoTokenInfo? Parse(string? jsonString) => Form.Read(jsonString);

    public static SsoTokenInfo? Parse(JsonReader reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => new AccountDetails { UserAccount = UserAccount, SsoToken = SsoToken }.ToString();

    public bool Equals(SsoTokenInfo? other) =>
        other != null && Equals(UserAccount, other.UserAccount) && Equals(SsoToken, other.SsoToken);

    public override bool Equals(object? obj) => Equals(obj as SsoTokenInfo);

    public override int GetHashCode() => ((UserAccount?.GetHashCode() ?? 0) * 397) ^ (SsoToken?.GetHashCode() ?? 0);
}
