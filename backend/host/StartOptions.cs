namespace Backend.Host;

/// <summary>The command line options of the backend host.</summary>
internal sealed record StartOptions(int Port = 4700, string? File = null, bool HasControls = false)
{
    /// <summary>Adds the given command line arguments. Returns null if they are invalid.</summary>
    public StartOptions? Read(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => this,

        // The next port is used for HTTP/2.
        ["--port", var text, .. var rest] when ushort.TryParse(text, out var port) && port < ushort.MaxValue =>
            (this with { Port = port }).Read(rest),
        ["--data", [not '-', ..] file, .. var rest] => (this with { File = file }).Read(rest),
        ["--developer", .. var rest] => (this with { HasControls = true }).Read(rest),
        _ => null,
    };
}
