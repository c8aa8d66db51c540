using System.Text.RegularExpressions;
using Nexo;

namespace Framework.Tests;

/// <summary>Keeps what was written to the engine's console by any thread, without the time of log lines.</summary>
internal sealed class ConsoleLines
{
    private readonly List<string> _lines = [];

    public ConsoleLines() => EngineConsole.MessageLogged += (text, _, kind) =>
    {
        lock (_lines)
        {
            _lines.Add($"{kind}: {Regex.Replace(text, @" \[\d\d:\d\d:\d\d\]", "")}");
        }
    };

    /// <summary>What has been written so far.</summary>
    public List<string> All
    {
        get
        {
            lock (_lines)
            {
                return [.. _lines];
            }
        }
    }
}
