/*
 * Writes the messages and exceptions of the payment client to the engine's log in pieces of at
 * most 1000 characters, plus a tag. An exception is first cut to its top lines, then takes the
 * same path as a plain message, where FindChunkLength picks each split.
 */
using Nexo;

namespace Quenza.Nexo.IAP;

/// <content>Splits log messages into lines that are short enough for every phone's log.</content>
public partial class IapService
{
    private const string LOG_TAG = "IapService";
    private const int LOG_CHUNK_SIZE = 1000;
    private const int NUM_LINES_STACK_TRACE = 3;

    internal static void LogWithShortenedStackTrace(MessageKind level, Exception error, string caller)
    {
        // The first line holds the exception's type and message, so a one-line message leaves room
        // for three stack frames. With 10 lines, 4 are kept and the ellipsis follows.
        const int MaxLines = NUM_LINES_STACK_TRACE + 1;
        var lines = $"{error}".ReplaceLineEndings("\n").Split('\n');
        var excerpt = string.Concat(lines.Take(MaxLines).Select(static line => line + "\n"));
        var ellipsis = lines.Length > MaxLines ? "  ..." : "";
        LogAsChunks(level, $"{caller}: {excerpt}{ellipsis}");
    }

    /// <summary>Logs a message in several parts if it is too long. Splits at whitespace if possible.</summary>
    internal static void LogAsChunks(MessageKind level, string message)
    {
        var remainingText = message.Trim();
        while (remainingText.Length > LOG_CHUNK_SIZE)
        {
            var length = FindChunkLength(remainingText);
            Log(level, remainingText[..length].TrimEnd());
            remainingText = remainingText[length..].TrimStart();
        }

        Log(level, remainingText);
    }

    /// <summary>
    /// Needs a text longer than LOG_CHUNK_SIZE, because it reads the character just after the
    /// chunk. The result is at least 1, so the caller's loop always advances.
    /// </summary>
    private static int FindChunkLength(string text)
    {
        if (char.IsWhiteSpace(text[LOG_CHUNK_SIZE - 1]) || char.IsWhiteSpace(text[LOG_CHUNK_SIZE]))
        {
            return LOG_CHUNK_SIZE;
        }

        // With the last space at index 990, the chunk has 990 characters. Without whitespace, a
        // word is cut at 1000.
        var lastWhitespace = text.LastIndexOfAny([' ', '\t', '\n', '\r'], LOG_CHUNK_SIZE - 1);
        return lastWhitespace > 0 ? lastWhitespace : LOG_CHUNK_SIZE;
    }

    private static void Log(MessageKind level, string line)
    {
        if (level == MessageKind.Warning)
        {
            EngineConsole.LogWarning($"{LOG_TAG}: {line}");
        }
        else
        {
            EngineConsole.Log($"{LOG_TAG}: {line}");
        }
    }
}
