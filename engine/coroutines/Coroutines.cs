using System.Collections;

namespace Nexo;

/// <summary>Runs coroutines, which are methods that continue over several frames.</summary>
public static class Coroutines
{
    /// <summary>The coroutines that are currently running their first step.</summary>
    private static readonly List<Coroutine> Starting = [];

    private static List<Coroutine> Running => Stage.Current.Coroutines;

    /// <summary>Starts a coroutine that no component owns. Its first step runs immediately.</summary>
    public static Coroutine Start(IEnumerator steps) => StartAndRunFirstStep(owner: null, steps);

    /// <summary>
    /// Starts a coroutine that stops when its component is destroyed or its object becomes inactive. Its first step runs immediately.
    /// </summary>
    public static Coroutine Start(Component owner, IEnumerator steps)
    {
        if (!owner.IsAlive || !owner.Object.ActiveInHierarchy)
        {
            var ownerName = owner.IsAlive ? owner.Object.Name : owner.GetType().Name;
            EngineConsole.LogError($"Cannot start a coroutine on '{ownerName}' because it is not active.");
            var stoppedCoroutine = new Coroutine(owner, steps);
            stoppedCoroutine.Stop();
            return stoppedCoroutine;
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

        // Coroutines that are started in the meantime have already run their first step.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (!running[i].IsDone && running[i].IsDue())
            {
                running[i].Resume();
            }
        }

        running.RemoveAll(static coroutine => coroutine.IsDone);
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

    private static void StopAll(List<Coroutine> coroutines, Component owner)
    {
        foreach (var coroutine in coroutines)
        {
            if (coroutine.Owner == owner)
            {
                coroutine.Stop();
            }
        }
    }

    private static Coroutine StartAndRunFirstStep(Component? owner, IEnumerator steps)
    {
        MainThread.VerifyAccess("Coroutines.Start");
        var coroutine = new Coroutine(owner, steps);

        // The first step can stop the coroutine, for example by destroying its owner, so StopAll must already find it.
        Starting.Add(coroutine);
        coroutine.Resume();
        Starting.Remove(coroutine);
        if (!coroutine.IsDone)
        {
            Running.Add(coroutine);
        }

        return coroutine;
    }
}
