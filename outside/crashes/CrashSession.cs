namespace Outside.Crashes;

/// <summary>One use of the program by one person.</summary>
public sealed class CrashSession
{
    private volatile string? _userId;

    /// <summary>Who plays, for reports; none until it is told.</summary>
    public string? UserId => _userId;

    /// <summary>Addresses and names of people are not kept here, so that no report can hold them.</summary>
    public void SetUser(string id, string? email, string? name) => _userId = id;
}
