namespace Backend.Host;

/// <summary>The command line options of the backend host.</summary>
internal sealed record StartOptions(int Port = 4700, string? File = null, bool HasDeveloperAccess = false)
{
    /// <summary>Returns these options with the command line arguments applied, or null if the arguments are invalid.</summary>
    public StartOptions? WithArguments(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => this,

        // HTTP/2 uses the next port, so the last port is not allowed.
        ["--port", var portText, .. var remaining] when ushort.TryParse(portText, out var port) && port < ushort.MaxValue =>
            (this with { Port = port }).WithArguments(remaining),
        ["--data", [not '-', ..] file, .. var remaining] => (this with { File = file }).WithArguments(remaining),
        ["--developer", .. var remaining] => (this with { HasDeveloperAccess = true }).WithArguments(remaining),
        _ => null,
    };
}
