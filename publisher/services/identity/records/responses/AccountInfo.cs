using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The game account and the user account of a login.</summary>
public sealed record AccountInfo
{
    private static readonly JsonMapping<AccountInfo> Mapping = new JsonMapping<AccountInfo>("AccountInfo")
        .Custom(
            "game_account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Custom(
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

    /// <summary>
    /// The user account. Null if the player has not attached a login that identifies them personally, such as an e-mail address.
    /// </summary>
    public UserAccount? UserAccount { get; set; }

    public static AccountInfo? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
