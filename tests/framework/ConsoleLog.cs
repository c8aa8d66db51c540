using System.Collections.Concurrent;
using Nexo;

namespace Framework.Tests;

/// <summary>
/// Records all messages that are written to the engine's console, without the timestamps of log lines. Messages may come from any thread.
/// </summary>
internal sealed class ConsoleLog
{
    private readonly ConcurrentQueue<string> _lines = new();

    public ConsoleLog() => EngineConsole.MessageLogged += (text, _, kind) =>
        _lines.Enqueue($"{kind}: {System.Text.RegularExpressions.Regex.Replace(text, @" \[\d\d:\d\d:\d\d\]", "")}");

    /// <summary>The messages recorded so far, each as "KIND: TEXT".</summary>
    public List<string> Lines => [.. _lines];

    /// <summary>Returns whether a recorded message contains the text.</summary>
    public bool Contains(string text) => _lines.Any(line => line.Contains(text, StringComparison.Ordinal));

    public void Clear() => _lines.Clear();
}
