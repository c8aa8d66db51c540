using Nexo;

namespace Vrelworks.Framework.Logging;

/// <summary>Writes log records to a destination.</summary>
public interface IAppender
{
    IFormatter? Formatter { get; }

    void Write(LogData data);
}

/// <summary>The base class of appenders that format log records with a formatter.</summary>
public abstract class Appender(IFormatter? formatter) : IAppender
{
    public IFormatter? Formatter => formatter;

    public abstract void Write(LogData data);

    private protected static IFormatter CreateDefaultFormatter(string? colorize) =>
        new NexoFormatter(FormatOptions.Default, DefaultFormatter.DefaultTimeFormat, colorize);
}

/// <summary>Writes to the engine's console according to the log level. Exceptions are written as separate entries.</summary>
public class NexoAppender(IFormatter? formatter = null) : Appender(formatter ?? CreateDefaultFormatter(null))
{
    public override void Write(LogData data)
    {
        var line = Formatter!.Build(data);
        switch (data.LogLevel)
        {
            case LogLevel.Fatal or LogLevel.Error:
                EngineConsole.LogError(line);
                break;
            case LogLevel.Warn:
                EngineConsole.LogWarning(line);
                break;
            case LogLevel.Info or LogLevel.Debug or LogLevel.Trace or LogLevel.Custom:
                EngineConsole.Log(line);
                break;
        }

        if (data.Exception != null && Formatter.Options.HasFlag(FormatOptions.PrintExceptionDetails))
        {
            EngineConsole.LogError($"Exception caught but exposed via Logger: '{data.Exception.Message}' Trace: '{data.Exception.StackTrace}'");
        }
    }
}

/// <summary>Writes to the engine's console. This is the default appender of <see cref="Logger.GlobalSettings"/>.</summary>
public class DefaultAppender(IFormatter? formatter = null) : NexoAppender(formatter);

/// <summary>Writes log records to standard output.</summary>
public class ConsoleAppender(IFormatter? formatter = null) : Appender(formatter ?? CreateDefaultFormatter(""))
{
    public override void Write(LogData data)
    {
        if (Enum.IsDefined(data.LogLevel) && data.LogLevel is not (LogLevel.Off or LogLevel.All))
        {
            Console.WriteLine(Formatter!.Build(data));
        }

        if (data.Exception != null && Formatter!.Options.HasFlag(FormatOptions.PrintExceptionDetails))
        {
            Console.WriteLine(data.Exception);
        }
    }
}

/// <summary>Passes each record to several appenders in order.</summary>
public class AppenderArray(List<IAppender>? appenders = null) : Appender(null)
{
    private readonly List<IAppender> _appenderList = appenders ?? [];

    public override void Write(LogData data)
    {
        foreach (var appender in _appenderList)
        {
            appender.Write(data);
        }
    }
}
