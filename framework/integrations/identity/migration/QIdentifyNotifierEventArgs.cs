namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's IDs on other networks, as known by the game.</summary>
public class QIdentifyNotifierEventArgs(AuthData[] authDataList, string? cloudQid) : EventArgs
{
    public AuthData[] AuthDataList { get; } = authDataList;

    /// <summary>The player's ID in the cloud copy of their farm, or null if there is none.</summary>
    public string? CloudQid { get; } = cloudQid;
}
