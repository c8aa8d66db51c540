using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void AlarmAction(ulong id);

/// <summary>Tells when a span of time is over, as long as the program runs.</summary>
public class AlarmProvider : AbstractService, IService
{
    private const float CheckInterval = 1;
    private readonly Dictionary<ulong, Alarm> _activeAlarms = [];

    static AlarmProvider() => ProcessState.OnReset(static () => OnAlarm = null);

    /// <summary>Raised with the id of an alarm that has run out, at most a second late.</summary>
    public static event AlarmAction? OnAlarm;

    /// <summary>Whether alarms are logged when they are set and when they run out.</summary>
    public bool debugMode { get; set; } = true;

    /// <summary>Sets an alarm and gives its id.</summary>
    public ulong setAlarm(DateTime activationTime, TimeSpan duration)
    {
        var id = _activeAlarms.Count == 0 ? 0 : _activeAlarms.Keys.Max() + 1;
        _activeAlarms.Add(id, new Alarm(activationTime, duration));
        Report("set", id);
        return id;
    }

    /// <summary>Negative once the alarm has run out; zero for one that is not set.</summary>
    public TimeSpan remainingTime(ulong id) => _activeAlarms.ContainsKey(id) ? expirationTime(id) - Clock.UtcNow : TimeSpan.Zero;

    /// <summary>Now for an alarm that is not set.</summary>
    public DateTime expirationTime(ulong id) =>
        _activeAlarms.TryGetValue(id, out var alarm) ? alarm.ActivationTime + alarm.Duration : Clock.UtcNow;

    public bool isExpired(ulong id) => remainingTime(id) <= TimeSpan.Zero;

    public void Awake()
    {
    }

    public void Start()
    {
        debugMode = false;
        Main.GetInstance().StartRoutine(CheckForEver());
    }

    public void Destroy()
    {
    }

    private IEnumerator CheckForEver()
    {
        while (true)
        {
            yield return Wait.Seconds(CheckInterval);
            foreach (var id in _activeAlarms.Keys.Where(isExpired).ToArray())
            {
                if (_activeAlarms.Remove(id))
                {
                    Report("expired", id);
                    Guard.Run(static expired => OnAlarm?.Invoke(expired), id);
                }
            }
        }
    }

    private void Report(string what, ulong id)
    {
        if (debugMode)
        {
            EngineConsole.Log($"[Alarm] {what}: {id}");
        }
    }

    private readonly record struct Alarm(DateTime ActivationTime, TimeSpan Duration);
}
