using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Core.Services.Scheduler;

/// <summary>Runs tasks after a delay.</summary>
public interface ITaskSchedulerService : IService
{
    /// <summary>Runs a task once after a delay in milliseconds of game time. Returns an action that cancels the task.</summary>
    Action ScheduleTask(float delayTime, Action task);

    /// <summary>Runs a task once after a delay in milliseconds of real time. Returns an action that cancels the task.</summary>
    Action ScheduleTaskRealtime(float delayTime, Action task);
}

public class TaskSchedulerService : AbstractService, ITaskSchedulerService
{
    public virtual Action ScheduleTask(float delayTime, Action task) => Schedule(Wait.Seconds(delayTime / 1000), task);

    public virtual Action ScheduleTaskRealtime(float delayTime, Action task) => Schedule(new RealTimeDelay(delayTime), task);

    public virtual void Awake()
    {
    }

    public virtual void Start()
    {
    }

    public virtual void Destroy()
    {
    }

    /// <summary>Runs a task after a delay. Returns an action that cancels the task.</summary>
    /// <param name="delay">An object that a coroutine can wait for.</param>
    private static Action Schedule(object delay, Action task)
    {
        var coroutine = SceneAttachment.AttachCoroutine(Run());
        return coroutine.Stop;

        IEnumerator Run()
        {
            yield return delay;
            task();
        }
    }

    /// <summary>Ends after a period of real time, regardless of the frame rate.</summary>
    private sealed class RealTimeDelay(float milliseconds) : IWaitable
    {
        private readonly TimeProvider _clock = Clock.Source;
        private readonly long _startTimestamp = Clock.Source.GetTimestamp();

        public bool IsDone => _clock.GetElapsedTime(_startTimestamp).TotalMilliseconds >= milliseconds;
    }
}
