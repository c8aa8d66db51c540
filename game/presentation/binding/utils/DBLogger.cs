namespace Vrelworks.DataBinding.Utils;

/// <summary>Discards the log messages of the data binding.</summary>
public static class DBLogger
{
    public static void LogFormat(string message, params object?[] args)
    {
    }

    public static void LogWarningFormat(string message, params object?[] args)
    {
    }

    public static void LogWarning(string message)
    {
    }
}
