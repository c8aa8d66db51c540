using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

public delegate void AlarmAction(ulong id);

/// <summary>Runs out when its span of time is over.</summary>
public readonly record struct Alarm(ulong id, DateTime activationTime, TimeSpan duration);

/// <summary>Tells when a span of time is over, as long as the program runs.</summary>
public class AlarmProvider : AbstractService, IService
{
    private const float CheckInterval = 1;
    private readonly Dictionary<ulong, Alarm> activeAlarms = [];

    static AlarmProvider() => ProcessState.OnReset(static () => OnAlarm = null);

    /// <summary>Raised with the id of an alarm that has run out, at most a second late.</summary>
    public static event AlarmAction? OnAlarm;

    /// <summary>Whether alarms are logged when they are set and when they run out.</summary>
    public bool debugMode { get; set; } = true;

    /// <summary>Sets an alarm and gives its id.</summary>
    public ulong setAlarm(DateTime activationTime, TimeSpan duration)
    {
        var id = activeAlarms.Count == 0 ? 0 : activeAlarms.Keys.Max() + 1;
        activeAlarms.Add(id, new Alarm(id, activationTime, duration));
        Report("set", id);
        return id;
    }

    /// <summary>Negative once the alarm has run out; zero for one that is not set.</summary>
    public TimeSpan remainingTime(ulong id) => activeAlarms.ContainsKey(id) ? expirationTime(id) - Clock.UtcNow : TimeSpan.Zero;

    /// <summary>When the alarm runs out; the present moment for one that is not set.</summary>
    public DateTime expirationTime(ulong id) =>
        activeAlarms.TryGetValue(id, out var alarm) ? alarm.activationTime + alarm.duration : Clock.UtcNow;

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
            foreach (var id in activeAlarms.Keys.Where(isExpired).ToArray())
            {
                if (activeAlarms.Remove(id))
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
}
