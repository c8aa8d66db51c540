namespace Outside.Crashes;

/// <summary>A period in which one player uses the program without interruption.</summary>
public sealed class CrashReporterSession
{
    private volatile string? _userId;

    /// <summary>The ID of the player for crash reports, or null until it is set.</summary>
    public string? UserId => _userId;

    /// <summary>Sets the player. Only the ID is stored, so that no report can contain a name or an e-mail address.</summary>
    public void SetUser(string id, string? email, string? name) => _userId = id;
}
