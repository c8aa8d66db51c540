namespace Backend.Host;

/// <summary>The command line options of the backend host.</summary>
internal sealed record StartOptions(int Port = 4700, string? File = null, bool HasControls = false)
{
    /// <summary>Returns these options with the command line arguments applied, or null if the arguments are invalid.</summary>
    public StartOptions? Read(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => this,

        // HTTP/2 uses the next port, so the last port is not allowed.
        ["--port", var portText, .. var remaining] when ushort.TryParse(portText, out var port) && port < ushort.MaxValue =>
            (this with { Port = port }).Read(remaining),
        ["--data", [not '-', ..] file, .. var remaining] => (this with { File = file }).Read(remaining),
        ["--developer", .. var remaining] => (this with { HasControls = true }).Read(remaining),
        _ => null,
    };
}
