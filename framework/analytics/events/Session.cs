namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>A visit of the player. A short absence does not end it.</summary>
public class Session
{
    private const long IsNewSessionAfterSecs = 300;
    private const string SessionIndexKey = "lastSessionIndex";
    private const string SessionStartKey = "lastSessionStartTime";
    private const string LastSessionEndTime = "lastSessionEndTime";
    private readonly DictionaryFile _persistence;
    private readonly long _sessionIndex;

    public Session(DictionaryFile analyticsStore)
    {
        _persistence = analyticsStore;
        _sessionIndex = analyticsStore.GetLong(SessionIndexKey, 0);
        Start = analyticsStore.GetLong(SessionStartKey, 0);
        if (Start <= 0 || !IsAdjacentSession())
        {
            _sessionIndex++;
            Start = AnalyticsUtils.GetTime();
            analyticsStore.SetLong(SessionStartKey, Start, false);
        }

        analyticsStore.SetLong(SessionIndexKey, _sessionIndex, true);
    }

    internal long Start { get; }

    /// <summary>Counts the visits of this installation from 1 on.</summary>
    public long GetIndex() => _sessionIndex;

    /// <summary>Seconds since its start.</summary>
    public long GetSessionTime() => AnalyticsUtils.GetTime() - Start;

    /// <summary>The file tells seconds, so many calls in one of them write once.</summary>
    public void PersistEndSessionTime()
    {
        var now = AnalyticsUtils.GetTime();
        if (_persistence.GetLong(LastSessionEndTime, 0) != now)
        {
            _persistence.SetLong(LastSessionEndTime, now, true);
        }
    }

    public void EndSession() => PersistEndSessionTime();

    /// <summary>Whether the last visit ended so lately that it goes on. A clock that was set back tells nothing.</summary>
    public bool IsAdjacentSession() => AnalyticsUtils.GetTime() - _persistence.GetLong(LastSessionEndTime, 0) is >= 0 and < IsNewSessionAfterSecs;
}
