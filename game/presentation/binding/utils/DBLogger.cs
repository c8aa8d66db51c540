namespace Vrelworks.DataBinding.Utils;

/// <summary>The log of the data binding. It keeps quiet.</summary>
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
