using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Another player's account and a token for it.</summary>
public sealed record AccountImpersonated
{
    private static readonly TimeSpan TokenTime = TimeSpan.FromHours(2);

    private static readonly RecordForm<AccountImpersonated> Form = new RecordForm<AccountImpersonated>("AccountImpersonated")
        .Part(
            "account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Part("token", static record => record.Token?.ToJson(), static (record, reader) => record.Token = QisToken.Parse(reader));

    public AccountImpersonated()
    {
    }

    public AccountImpersonated(GameAccount? gameAccount, QisToken? token) => (GameAccount, Token) = (gameAccount, token);

    public GameAccount? GameAccount { get; set; }

    public QisToken? Token { get; set; }

    /// <summary>Reads a response. It contains fewer properties of the account than <see cref="ToJson"/> writes.</summary>
    public static AccountImpersonated? Parse(JsonReader? reader)
    {
        if (reader == null)
        {
            return null;
        }

        var data = reader.ReadDictionary() ?? throw new InvalidDataException("The answer holds no account.");
        var (account, token) = (CollectionsUtil.GetDictionaryOrDefault(data, "account"), CollectionsUtil.GetDictionaryOrDefault(data, "token"));
        var expiresAt = TimeUtil.TimestampToDateTime(CollectionsUtil.GetLong(token, "expires_at", 0));
        return new AccountImpersonated(
            new GameAccount(
                true,
                CollectionsUtil.GetInt(account, "app_id", 0),
                null,
                new Pid(CollectionsUtil.GetString(account, "id", "0")),
                false,
                AccountType.SingleType),
            new QisToken(
                CollectionsUtil.GetString(token, "token", ""), expiresAt - TokenTime, expiresAt, new HashSet<AuthenticationMethod>()));
    }

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => ToJson().ToString();
}
