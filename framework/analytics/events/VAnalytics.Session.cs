using Nexo;
using Vrelworks.Framework.Services.Analytics.Events;

namespace Vrelworks.Framework.Services.Analytics;

/// <content>The player's sessions.</content>
public sealed partial class VAnalytics
{
    private Session? _session;
    private Session? _lastSession;
    private long _lastSessionTime;
    private bool _isPaused;

    public event Action? OnSessionEnding;

    public event Action? OnSessionEnded;

    public event Action? OnSessionCreated;

    /// <summary>Returns the index of the current session, or of the last one if no session is active.</summary>
    public long GetSessionIndex() => (_session ?? _lastSession)?.GetIndex() ?? 0;

    /// <summary>Returns the duration of the current session in seconds, or of the last one if no session is active.</summary>
    public long GetSessionTime() => _session?.GetSessionTime() ?? _lastSessionTime;

    /// <summary>Ends the session when the game is paused, and starts or continues one when it resumes.</summary>
    internal void HandlePause(bool isPaused)
    {
        if (_analyticsDataDestroyed || isPaused == _isPaused)
        {
            return;
        }

        if (isPaused)
        {
            KillSession();
        }
        else
        {
            InitSession();
        }

        _isPaused = isPaused;
    }

    /// <summary>Starts a session, or continues the last one if it ended recently. A new session is tracked as a new login.</summary>
    private void InitSession()
    {
        KillSession();
        _session = new Session(_storage!);
        Logger.Debug("Creating session: {0}", _session.GetIndex());

        // The login of the first session is tracked by the constructor of VAnalytics.
        if (_lastSession != null && _lastSession.GetIndex() != _session.GetIndex())
        {
            Logger.DebugExtended("It's a new session, tracking new login.");
            TrackLogin();
        }

        SafeInvoker.Raise(OnSessionCreated);
    }

    /// <summary>Ends the current session. Its index and duration remain available.</summary>
    private void KillSession()
    {
        if (_session == null)
        {
            return;
        }

        SafeInvoker.Raise(OnSessionEnding);
        _lastSessionTime = _session.GetSessionTime();
        if (!_analyticsDataDestroyed)
        {
            _session.PersistEndSessionTime();
        }

        _lastSession = _session;
        _session = null;
        SafeInvoker.Raise(OnSessionEnded);
    }
}
