using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>The framework's former A/B testing service, which no longer runs any tests.</summary>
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
