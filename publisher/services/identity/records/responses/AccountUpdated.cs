using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The data of an account after a change, including a new token.</summary>
public sealed record AccountUpdated
{
    private static readonly JsonMapping<AccountUpdated> Mapping = new JsonMapping<AccountUpdated>("AccountUpdated")
        .Custom(
            "game_account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Custom(
            "qis_token",
            static record => record.QisToken?.ToJson(),
            static (record, reader) => record.QisToken = QisToken.Parse(reader))
        .Custom(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader))
        .Custom(
            "sso_token",
            static record => record.SsoToken?.ToJson(),
            static (record, reader) => record.SsoToken = SsoToken.Parse(reader))
        .ReadOnlyText(
            "verification_method",
            static (record, method) => record.VerificationMethod = IdentityServiceUtils.StringToVerificationMethod(method));

    public AccountUpdated()
    {
    }

    public AccountUpdated(
        GameAccount? gameAccount,
        QisToken? qisToken,
        UserAccount? userAccount,
        SsoToken? ssoToken,
        VerificationMethod? verificationMethod)
    {
        GameAccount = gameAccount;
        QisToken = qisToken;
        UserAccount = userAccount;
        SsoToken = ssoToken;
        VerificationMethod = verificationMethod;
    }

    public GameAccount? GameAccount { get; set; }

    public QisToken? QisToken { get; set; }

    /// <summary>
    /// The user account. Null if the player has not attached a login that identifies them personally, such as an e-mail address.
    /// </summary>
    public UserAccount? UserAccount { get; set; }

    public SsoToken? SsoToken { get; set; }

    /// <summary>
    /// How the service verifies a new e-mail address: with a code or with a link. Read from responses, but not written by
    /// <see cref="ToJson"/>.
    /// </summary>
    public VerificationMethod? VerificationMethod { get; set; }

    public static AccountUpdated? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
