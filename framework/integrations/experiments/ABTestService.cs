using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>Does nothing except raise <see cref="OnBootFlowCompleted"/>, because the framework no longer runs A/B tests.</summary>
[Obsolete("The framework no longer runs A/B tests.")]
public class ABTestService : AbstractService, IABTestService
{
    private const string ObsoleteMessage = "Obsolete service. Please remove the implementation.";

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

    public void Awake() => logger.Debug(ObsoleteMessage);

    public void Start()
    {
        logger.Debug(ObsoleteMessage);
        OnBootFlowCompleted?.Invoke(this, EventArgs.Empty);
    }

    public void Destroy()
    {
    }

    public ABTestInstanceData? GetRegisteredTest() => null;

    public bool IsInABTest() => false;

    public bool IsABTestLoading() => false;

    public bool IsABTestLoaded() => true;

    public bool ForceToExitCurrentTest() => true;
}
