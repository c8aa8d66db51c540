namespace Vrelworks.Framework.Services.Qdk;

/// <summary>What the game knows of a player's logins elsewhere.</summary>
public class QIdentifyNotifierEventArgs(AuthData[] authDataList, string? cloudQid) : EventArgs
{
    public AuthData[] AuthDataList { get; } = authDataList;

    /// <summary>The player's id in the copy of his farm that lies elsewhere.</summary>
    public string? CloudQid { get; } = cloudQid;
}
