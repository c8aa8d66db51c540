/*
 * Keeps the contract of an A/B test service without running a test: subscriptions to test results
 * are accepted and dropped, and the end of the boot flow, raised from Start, is the one event that
 * handlers can receive.
 */
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.ABTest;

public class ABTestEventArgs : EventArgs;

public class ABTestErrorArgs : EventArgs;

public interface IABTestService : IService
{
    event EventHandler<ABTestEventArgs>? OnRegisterTestSuccess;

    event EventHandler<ABTestErrorArgs>? OnRegisterTestFail;

    event EventHandler<ABTestEventArgs>? OnExitTest;

    event EventHandler? OnBootFlowCompleted;
}

/// <summary>Runs no tests any more, but still says that it has started.</summary>
public class ABTestService : AbstractService, IABTestService
{
    /// <summary>
    /// The empty accessors satisfy the interface without storing the handler, so subscribing has no
    /// effect and keeps no reference to the subscriber.
    /// </summary>
    public event EventHandler<ABTestEventArgs>? OnRegisterTestSuccess
    {
        add { }
        remove { }
    }

    public event EventHandler<ABTestErrorArgs>? OnRegisterTestFail
    {
        add { }
        remove { }
    }

    public event EventHandler<ABTestEventArgs>? OnExitTest
    {
        add { }
        remove { }
    }

    public event EventHandler? OnBootFlowCompleted;

    public void Awake() => logger.Debug("Obsolete service. Please remove the implementation.");

    public void Start()
    {
        logger.Debug("Obsolete service. Please remove the implementation.");
        // Runs the handlers before Start returns and is not repeated, so a handler must be
        // attached before Start.
        OnBootFlowCompleted?.Invoke(this, EventArgs.Empty);
    }

    public void Destroy()
    {
    }
}
