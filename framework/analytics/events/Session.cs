namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>A play session. It continues if the player returns within five minutes.</summary>
public class Session
{
    private const long IsNewSessionAfterSecs = 300;
    private const string SessionIndexKey = "lastSessionIndex";
    private const string SessionStartKey = "lastSessionStartTime";
    private const string LastSessionEndTime = "lastSessionEndTime";
    private readonly DictionaryFile _persistence;
    private readonly long _sessionIndex;

    /// <summary>Continues the stored session if it ended recently. Otherwise starts a new one.</summary>
    public Session(DictionaryFile analyticsStore)
    {
        _persistence = analyticsStore;
        _sessionIndex = analyticsStore.GetLong(SessionIndexKey, 0);
        Start = analyticsStore.GetLong(SessionStartKey, 0);
        if (Start <= 0 || !IsAdjacentSession())
        {
            _sessionIndex++;
            Start = AnalyticsUtils.GetTime();
            analyticsStore.SetLong(SessionStartKey, Start, persist: false);
        }

        analyticsStore.SetLong(SessionIndexKey, _sessionIndex, persist: true);
    }

    internal long Start { get; }

    /// <summary>Returns the session's number, counting from 1 since the installation.</summary>
    public long GetIndex() => _sessionIndex;

    /// <summary>Returns the number of seconds since the start of the session.</summary>
    public long GetSessionTime() => AnalyticsUtils.GetTime() - Start;

    /// <summary>Stores the current time as the end of the session. Writes the file at most once per second.</summary>
    public void PersistEndSessionTime()
    {
        var now = AnalyticsUtils.GetTime();
        if (_persistence.GetLong(LastSessionEndTime, 0) != now)
        {
            _persistence.SetLong(LastSessionEndTime, now, persist: true);
        }
    }

    public void EndSession() => PersistEndSessionTime();

    /// <summary>Returns whether the last session ended so recently that it is continued. Returns false if the clock was set back.</summary>
    public bool IsAdjacentSession() => AnalyticsUtils.GetTime() - _persistence.GetLong(LastSessionEndTime, 0) is >= 0 and < IsNewSessionAfterSecs;
}
