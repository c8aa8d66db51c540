using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>The ad engine's log. One level for the whole process; any thread.</summary>
public static class AdLogger
{
    static AdLogger() => ProcessState.OnReset(static () => AdLogLevel = LogLevel.Info);

    /// <summary>A higher level lets more through.</summary>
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

    /// <summary>Notes a call with its arguments as JSON. They are only written out when somebody reads such lines.</summary>
    public static void Trace(string className, string methodName, params ReadOnlySpan<object?> args)
    {
        if (!ShouldLogForLevel(LogLevel.Trace))
        {
            return;
        }

        var texts = new string[args.Length];
        for (var i = 0; i < args.Length; i++)
        {
            texts[i] = Json.Serialize(args[i]);
        }

        EngineConsole.Log($"class={className} method={methodName} params=[{string.Join(',', texts)}]");
    }
}
