namespace Backend.Host;

/// <summary>How the servers are started.</summary>
internal sealed record StartOptions(int Port = 4700, string? File = null, bool HasControls = false)
{
    /// <summary>Takes what somebody has typed; none when it cannot be understood.</summary>
    public StartOptions? Read(ReadOnlySpan<string> arguments) => arguments switch
    {
        [] => this,

        // The port after it is taken too.
        ["--port", var port, .. var others] when ushort.TryParse(port, out var number) && number < ushort.MaxValue => (this with { Port = number }).Read(others),
        ["--data", [not '-', ..] file, .. var others] => (this with { File = file }).Read(others),
        ["--developer", .. var others] => (this with { HasControls = true }).Read(others),
        _ => null,
    };
}
