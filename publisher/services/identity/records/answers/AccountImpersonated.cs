using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Somebody else's account, and a token that is good for it.</summary>
public sealed record AccountImpersonated
{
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

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => ToJson().ToString();
}
