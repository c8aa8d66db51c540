using System.Collections;

namespace Nexo;

/// <summary>Runs routines, which are methods that continue over several frames.</summary>
public static class Routines
{
    /// <summary>The routines that are currently running their first step.</summary>
    private static readonly List<Routine> Starting = [];

    private static List<Routine> Running => Stage.Current.Routines;

    /// <summary>Starts a routine that no component owns. Its first step runs immediately.</summary>
    public static Routine Start(IEnumerator steps) => StartAndRunFirstStep(owner: null, steps);

    /// <summary>
    /// Starts a routine that stops when its component is destroyed or its object becomes inactive. Its first step runs immediately.
    /// </summary>
    public static Routine Start(Component owner, IEnumerator steps)
    {
        if (!owner.IsAlive || !owner.Object.ActiveInHierarchy)
        {
            var ownerName = owner.IsAlive ? owner.Object.Name : owner.GetType().Name;
            EngineConsole.LogError($"Cannot start a routine on '{ownerName}' because it is not active.");
            var stoppedRoutine = new Routine(owner, steps);
            stoppedRoutine.Stop();
            return stoppedRoutine;
        }

        return StartAndRunFirstStep(owner, steps);
    }

    public static void StopAll(Component owner)
    {
        StopAll(Running, owner);
        StopAll(Starting, owner);
    }

    internal static void RunDue()
    {
        var running = Running;

        // Routines that are started in the meantime have already run their first step.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (!running[i].IsDone && running[i].IsDue())
            {
                running[i].Resume();
            }
        }

        running.RemoveAll(static routine => routine.IsDone);
    }

    internal static void RunEndOfFrame()
    {
        var running = Running;
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (!running[i].IsDone && running[i].WaitsForFrameEnd)
            {
                running[i].Resume();
            }
        }
    }

    private static void StopAll(List<Routine> routines, Component owner)
    {
        foreach (var routine in routines)
        {
            if (routine.Owner == owner)
            {
                routine.Stop();
            }
        }
    }

    private static Routine StartAndRunFirstStep(Component? owner, IEnumerator steps)
    {
        MainThread.VerifyAccess("Routines.Start");
        var routine = new Routine(owner, steps);

        // The first step can stop the routine, for example by destroying its owner, so StopAll must already find it.
        Starting.Add(routine);
        routine.Resume();
        Starting.Remove(routine);
        if (!routine.IsDone)
        {
            Running.Add(routine);
        }

        return routine;
    }
}
