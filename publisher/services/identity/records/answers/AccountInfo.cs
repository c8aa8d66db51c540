using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>An account as it is.</summary>
public sealed record AccountInfo
{
    private static readonly RecordForm<AccountInfo> Form = new RecordForm<AccountInfo>("AccountInfo")
        .Part(
            "game_account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Part(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader));

    public AccountInfo()
    {
    }

    public AccountInfo(GameAccount? gameAccount, UserAccount? userAccount) => (GameAccount, UserAccount) = (gameAccount, userAccount);

    public GameAccount? GameAccount { get; set; }

    /// <summary>None when nobody has attached a login that tells who he is.</summary>
    public UserAccount? UserAccount { get; set; }

    public static AccountInfo? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => ToJson().ToString();
}
