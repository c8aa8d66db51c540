namespace Nexo;

/// <summary>Runs callbacks so that an exception is logged and ends that callback only, never the frame.</summary>
public static class Guard
{
    public static void Run(Action callback)
    {
        try
        {
            callback();
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }
    }

    public static void Run<T>(Action<T> callback, T argument)
    {
        try
        {
            callback(argument);
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }
    }
}
