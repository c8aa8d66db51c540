using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>The interface of the framework's former A/B testing. There are no tests left.</summary>
[Obsolete("The framework no longer runs A/B tests.")]
public interface IABTestService : IService
{
    event EventHandler<ABTestEventArgs>? OnRegisterTestSuccess;

    event EventHandler<ABTestErrorArgs>? OnRegisterTestFail;

    event EventHandler<ABTestEventArgs>? OnExitTest;

    /// <summary>Raised once, when the service starts.</summary>
    event EventHandler? OnBootFlowCompleted;

    ABTestInstanceData? GetRegisteredTest();

    bool IsInABTest();

    bool IsABTestLoading();

    bool IsABTestLoaded();

    bool ForceToExitCurrentTest();
}
