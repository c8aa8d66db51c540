using Nexo;

namespace Quenza.Nexo.IAP;

/// <content>Log lines of a length that every phone keeps.</content>
public partial class IapService
{
    private const string LOG_TAG = "IapService";
    private const int LOG_CHUNK_SIZE = 1000;
    private const int NUM_LINES_STACK_TRACE = 3;

    internal static void LogWithShortenedStackTrace(MessageKind level, Exception error, string caller)
    {
        var lines = $"{error}".ReplaceLineEndings("\n").Split('\n');
        var shown = string.Concat(lines.Take(NUM_LINES_STACK_TRACE + 1).Select(static line => line + "\n"));
        LogAsChunks(level, $"{caller}: {shown}{(lines.Length > NUM_LINES_STACK_TRACE + 1 ? "  ..." : "")}");
    }

    /// <summary>Breaks a long text where it has a blank, if it has one.</summary>
    internal static void LogAsChunks(MessageKind level, string message)
    {
        var rest = message.Trim();
        while (rest.Length > LOG_CHUNK_SIZE)
        {
            var length = LOG_CHUNK_SIZE;
            if (!char.IsWhiteSpace(rest[length - 1]) && !char.IsWhiteSpace(rest[length])
                && rest.LastIndexOfAny([' ', '\t', '\n', '\r'], length - 1) is var blank and > 0)
            {
                length = blank;
            }

            Log(level, rest[..length].TrimEnd());
            rest = rest[length..].TrimStart();
        }

        Log(level, rest);
    }

    private static void Log(MessageKind level, string piece)
    {
        if (level == MessageKind.Warning)
        {
            EngineConsole.LogWarning($"{LOG_TAG}: {piece}");
        }
        else
        {
            EngineConsole.Log($"{LOG_TAG}: {piece}");
        }
    }
}
