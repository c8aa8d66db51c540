using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Writes the ad engine's log. The log level applies to the whole process. Can be called from any thread.</summary>
public static class AdLogger
{
    static AdLogger() => StaticState.OnReset(static () => AdLogLevel = LogLevel.Info);

    /// <summary>The severity of log messages. Each level includes the messages of the levels before it.</summary>
    public enum LogLevel
    {
        None = 0,
        Error = 1,
        Warning = 2,
        Info = 3,
        Trace = 4,
    }

    public static LogLevel AdLogLevel { get; set; } = LogLevel.Info;

    public static void SetSessionVariables(LogLevel logLevel) => AdLogLevel = logLevel;

    public static bool ShouldLogForLevel(LogLevel logLevel) => logLevel != LogLevel.None && AdLogLevel >= logLevel;

    public static void Error(string? message)
    {
        if (ShouldLogForLevel(LogLevel.Error))
        {
            EngineConsole.LogError(message ?? "");
        }
    }

    public static void Warning(string? message)
    {
        if (ShouldLogForLevel(LogLevel.Warning))
        {
            EngineConsole.LogWarning(message ?? "");
        }
    }

    public static void Info(string? message)
    {
        if (ShouldLogForLevel(LogLevel.Info))
        {
            EngineConsole.Log(message ?? "");
        }
    }

    public static void Trace(string? message)
    {
        if (ShouldLogForLevel(LogLevel.Trace))
        {
            EngineConsole.Log(message ?? "");
        }
    }

    /// <summary>Logs a method call with its arguments as JSON. The arguments are serialised only if this level is logged.</summary>
    public static void Trace(string className, string methodName, params ReadOnlySpan<object?> args)
    {
        if (!ShouldLogForLevel(LogLevel.Trace))
        {
            return;
        }

        var serializedArguments = new string[args.Length];
        for (var i = 0; i < args.Length; i++)
        {
            serializedArguments[i] = Json.Serialize(args[i]);
        }

        EngineConsole.Log($"class={className} method={methodName} params=[{string.Join(',', serializedArguments)}]");
    }
}
