namespace Backend.Host;

/// <summary>The command line options of the backend host.</summary>
internal sealed record StartOptions(int Port = 4700, string? File = null, bool HasControls = false)
{
    /// <summary>Adds the given command line arguments. Returns null if they are invalid.</summary>
    public StartOptions? Read(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => this,

        // The next port is used for HTTP/2.
        ["--port", var port, .. var others] when ushort.TryParse(port, out var number) && number < ushort.MaxValue => (this with { Port = number }).Read(others),
        ["--data", [not '-', ..] file, .. var others] => (this with { File = file }).Read(others),
        ["--developer", .. var others] => (this with { HasControls = true }).Read(others),
        _ => null,
    };
}
