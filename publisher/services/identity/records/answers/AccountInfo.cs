using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The game account and the user account of a login.</summary>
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

    public AccountInfo(GameAccount? gameAccount, UserAccount? userAccount)
    {
        GameAccount = gameAccount;
        UserAccount = userAccount;
    }

    public GameAccount? GameAccount { get; set; }

    /// <summary>The user account, or null if no login that identifies a person is attached.</summary>
    public UserAccount? UserAccount { get; set; }

    public static AccountInfo? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => ToJson().ToString();
}
