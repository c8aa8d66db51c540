using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Another player's account and a token for it.</summary>
public sealed record AccountImpersonated
{
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(2);

    private static readonly JsonMapping<AccountImpersonated> Mapping = new JsonMapping<AccountImpersonated>("AccountImpersonated")
        .Custom(
            "account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Custom("token", static record => record.Token?.ToJson(), static (record, reader) => record.Token = QisToken.Parse(reader));

    public AccountImpersonated()
    {
    }

    public AccountImpersonated(GameAccount? gameAccount, QisToken? token)
    {
        GameAccount = gameAccount;
        Token = token;
    }

    public GameAccount? GameAccount { get; set; }

    public QisToken? Token { get; set; }

    /// <summary>Reads a response, which contains fewer account properties than the JSON written by <see cref="ToJson"/>.</summary>
    public static AccountImpersonated? Parse(JsonReader? reader)
    {
        if (reader == null)
        {
            return null;
        }

        var data = reader.ReadDictionary() ?? throw new InvalidDataException("The response contains no account.");
        var account = CollectionsUtil.GetDictionaryOrDefault(data, "account");
        var token = CollectionsUtil.GetDictionaryOrDefault(data, "token");

        var gameAccount = new GameAccount(
            active: true,
            CollectionsUtil.GetInt(account, "app_id", defaultValue: 0),
            logins: null,
            new Pid(CollectionsUtil.GetString(account, "id", defaultValue: "0")),
            created: false,
            AccountType.SingleType);

        var expiresAt = TimeUtil.TimestampToDateTime(CollectionsUtil.GetLong(token, "expires_at", defaultValue: 0));

        // The response does not contain the time at which the token was issued.
        var qisToken = new QisToken(
            CollectionsUtil.GetString(token, "token", defaultValue: ""),
            issuedAt: expiresAt - TokenLifetime,
            expiresAt,
            new HashSet<AuthenticationMethod>());
        return new AccountImpersonated(gameAccount, qisToken);
    }

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
