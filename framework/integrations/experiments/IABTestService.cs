using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>The framework's own A/B tests, of which none is left.</summary>
[Obsolete("No tests are run any more.")]
public interface IABTestService : IService
{
    event EventHandler<ABTestEventArgs>? OnRegisterTestSuccess;

    event EventHandler<ABTestErrorArgs>? OnRegisterTestFail;

    event EventHandler<ABTestEventArgs>? OnExitTest;

    /// <summary>Raised once, while the service starts.</summary>
    event EventHandler? OnBootFlowCompleted;

    ABTestInstanceData? GetRegisteredTest();

    bool IsInABTest();

    bool IsABTestLoading();

    bool IsABTestLoaded();

    bool ForceToExitCurrentTest();
}
