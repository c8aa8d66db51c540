using Nexo;

namespace Framework.Tests;

/// <summary>Keeps what was written to the engine's console, without the time of log lines.</summary>
internal sealed class ConsoleLines
{
    public ConsoleLines() => EngineConsole.MessageLogged += (text, _, kind) =>
        All.Add($"{kind}: {System.Text.RegularExpressions.Regex.Replace(text, @" \[\d\d:\d\d:\d\d\]", "")}");

    public List<string> All { get; } = [];
}
