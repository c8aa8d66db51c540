using System.Collections;

namespace Nexo;

/// <summary>Runs routines: functions that go on over several frames.</summary>
public static class Routines
{
    private static readonly List<Routine> Running = [];

    static Routines() => ProcessState.OnReset(Running.Clear);

    /// <summary>Starts a routine that lives as long as the process; its first step runs inside this call.</summary>
    public static Routine Start(IEnumerator steps) => Begin(null, steps);

    /// <summary>Starts a routine that ends with its component; its first step runs inside this call.</summary>
    public static Routine Start(Component owner, IEnumerator steps)
    {
        if (!owner.IsAlive || !owner.Object.ActiveInHierarchy)
        {
            EngineConsole.LogError($"A routine cannot start on '{(owner.IsAlive ? owner.Object.Name : owner.GetType().Name)}', which is not active.");
            var refused = new Routine(owner, steps);
            refused.Stop();
            return refused;
        }

        return Begin(owner, steps);
    }

    public static void StopAll(Component owner)
    {
        for (var i = 0; i < Running.Count; i++)
        {
            if (Running[i].Owner == owner)
            {
                Running[i].Stop();
            }
        }
    }

    internal static void RunDue()
    {
        for (int i = 0, count = Running.Count; i < count; i++)
        {
            if (!Running[i].IsDone && Running[i].IsDue())
            {
                Running[i].Step();
            }
        }

        Running.RemoveAll(static r => r.IsDone);
    }

    internal static void RunFrameEnd()
    {
        for (int i = 0, count = Running.Count; i < count; i++)
        {
            if (!Running[i].IsDone && Running[i].WaitsForFrameEnd)
            {
                Running[i].Step();
            }
        }
    }

    private static Routine Begin(Component? owner, IEnumerator steps)
    {
        MainThread.Demand("Routines.Start");
        var routine = new Routine(owner, steps);
        routine.Step();
        if (!routine.IsDone)
        {
            Running.Add(routine);
        }

        return routine;
    }
}
