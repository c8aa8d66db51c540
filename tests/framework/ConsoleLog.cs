using System.Collections.Concurrent;
using Nexo;

namespace Framework.Tests;

/// <summary>Keeps what any thread writes to the engine's console, without the time of log lines.</summary>
internal sealed class ConsoleLog
{
    private readonly ConcurrentQueue<string> _lines = new();

    public ConsoleLog() => EngineConsole.MessageLogged += (text, _, kind) =>
        _lines.Enqueue($"{kind}: {System.Text.RegularExpressions.Regex.Replace(text, @" \[\d\d:\d\d:\d\d\]", "")}");

    /// <summary>What was written by now.</summary>
    public List<string> Lines => [.. _lines];

    public void Clear() => _lines.Clear();
}
