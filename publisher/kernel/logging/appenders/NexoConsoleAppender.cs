using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes log messages to the engine's console, always on the main thread.</summary>
/// <remarks>Must be created on the main thread. Messages can come from any thread.</remarks>
public sealed class NexoConsoleAppender : AppenderBase
{
    private SceneObject? _scriptObject;
    private QLoggerDispatcherScript? _script;

    public NexoConsoleAppender() => ValidateScriptObject();

    /// <summary>
    /// Creates the scene object that passes log messages from other threads to the main thread, unless it already exists.
    /// </summary>
    public void ValidateScriptObject()
    {
        if (_scriptObject.Exists())
        {
            return;
        }

        try
        {
            _scriptObject = SceneObject.Create("Nexo QLogger Dispatcher");
            _scriptObject.KeepAcrossScenes();
            _script = _scriptObject.Add<QLoggerDispatcherScript>();
            _script.IsNexoThread = true;
        }
        catch (Exception e)
        {
            EngineConsole.LogError("Could not create Nexo object for logging.  "
                + "Please make sure your first access to QLogger is on the main Nexo thread, "
                + "and that it is not called from a constructor or field initializer.");
            EngineConsole.LogException(e);
        }
    }

    public override void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        if (_script.Exists())
        {
            _script.AddLogMessage(level, name, message, e, stackTrace, timeOccurred);
        }
    }

    public override void ProcessLoggedMessages()
    {
        if (_script.Exists())
        {
            _script.ProcessLoggedMessages();
        }
    }
}
