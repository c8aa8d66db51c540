using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void AlarmAction(ulong id);

/// <summary>An alarm that expires when the given duration has passed since the activation time.</summary>
public readonly record struct Alarm(ulong id, DateTime activationTime, TimeSpan duration);

/// <summary>Raises an event when an alarm expires. Alarms are lost when the program ends.</summary>
public class AlarmProvider : AbstractService, IService
{
    private const float CheckInterval = 1;
    private readonly Dictionary<ulong, Alarm> activeAlarms = [];

    static AlarmProvider() => StaticState.OnReset(static () => OnAlarm = null);

    /// <summary>Raised with the ID of an expired alarm, at most one second late unless game time has stopped.</summary>
    public static event AlarmAction? OnAlarm;

    /// <summary>Whether to log when alarms are set and when they expire.</summary>
    public bool debugMode { get; set; } = true;

    /// <summary>
    /// Sets an alarm that expires when the given duration has passed since the activation time. Returns the ID of the alarm.
    /// </summary>
    public ulong setAlarm(DateTime activationTime, TimeSpan duration)
    {
        var id = activeAlarms.Count == 0 ? 0 : activeAlarms.Keys.Max() + 1;
        activeAlarms.Add(id, new Alarm(id, activationTime, duration));
        LogIfDebugging("set", id);
        return id;
    }

    /// <summary>Returns the time until an alarm expires: negative if it has already expired, 0 if it is not set.</summary>
    public TimeSpan remainingTime(ulong id) => activeAlarms.ContainsKey(id) ? expirationTime(id) - Clock.UtcNow : TimeSpan.Zero;

    /// <summary>Returns the time at which an alarm expires, or the current time if the alarm is not set.</summary>
    public DateTime expirationTime(ulong id) =>
        activeAlarms.TryGetValue(id, out var alarm) ? alarm.activationTime + alarm.duration : Clock.UtcNow;

    public bool isExpired(ulong id) => remainingTime(id) <= TimeSpan.Zero;

    public void Awake()
    {
    }

    public void Start()
    {
        debugMode = false;
        Main.GetInstance().StartCoroutine(ReportExpiredAlarmsRegularly());
    }

    public void Destroy()
    {
    }

    private IEnumerator ReportExpiredAlarmsRegularly()
    {
        while (true)
        {
            yield return Wait.Seconds(CheckInterval);
            var expiredIds = activeAlarms.Keys.Where(isExpired).ToArray();
            foreach (var id in expiredIds)
            {
                // A listener may have removed the alarm.
                if (activeAlarms.Remove(id))
                {
                    LogIfDebugging("expired", id);
                    SafeInvoker.Run(static expiredId => OnAlarm?.Invoke(expiredId), id);
                }
            }
        }
    }

    private void LogIfDebugging(string action, ulong id)
    {
        if (debugMode)
        {
            EngineConsole.Log($"[Alarm] {action}: {id}");
        }
    }
}
