namespace Vrelworks.DataBinding.Utils;

/// <summary>The log of the data binding, which is disabled: all methods do nothing.</summary>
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
