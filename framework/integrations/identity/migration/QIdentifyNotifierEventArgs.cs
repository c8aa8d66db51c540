namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's IDs on other networks, which the game provides for the migration of the player's account.</summary>
public class QIdentifyNotifierEventArgs(AuthData[] authDataList, string? cloudQid) : EventArgs
{
    public AuthData[] AuthDataList { get; } = authDataList;

    /// <summary>The player's ID in the cloud copy of their farm, or null if there is none.</summary>
    public string? CloudQid { get; } = cloudQid;
}
