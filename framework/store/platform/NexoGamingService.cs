/*
 * Presents the start of the platform's online services as a framework service. It holds no state
 * of its own: calls, event subscriptions and the state pass straight through to one
 * NexoGamingServiceInternal, which does the work.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Services.Utils;

namespace Vrelworks.Framework.Services.IAP;

public class NexoGamingService : AbstractService, INexoGamingService
{
    private readonly NexoGamingServiceInternal _internal = new();

    public event EventHandler? OnInitializationSuccess
    {
        add => _internal.OnInitializationSuccess += value;
        remove => _internal.OnInitializationSuccess -= value;
    }

    public event EventHandler? OnInitializationFailed
    {
        add => _internal.OnInitializationFailed += value;
        remove => _internal.OnInitializationFailed -= value;
    }

    public NexoGamingServiceState State => _internal.State;

    /// <summary>
    /// Must run before a start fails with retries switched on, because the retry is planned with
    /// this scheduler.
    /// </summary>
    public void Awake() => _internal.Scheduler = ServiceUtils.LoadDependency<ITaskSchedulerService, TaskSchedulerService>();

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Initialize() => _internal.Initialize();

    public void Initialize(Action<NexoGamingServiceState> onComplete) => _internal.Initialize(onComplete);
}
