using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.ABTest;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Core.App;

/// <summary>The settings that the game passes to the framework at startup.</summary>
public class VXAppConfig(
    string? vxAppId,
    EventHandler<ABTestEventArgs>? onABTestRegisterSuccessCallback = null,
    EventHandler<ABTestErrorArgs>? onABTestRegisterFailCallback = null,
    EventHandler<ABTestEventArgs>? onABTestExitTestCallback = null,
    EventHandler? onABTestBootFlowCompletedCallback = null,
    ComplianceServiceConsts.DeleteDataFromDevice? onDeleteDataFromDeviceCallback = null,
    Mode? mode = null,
    bool skipUsingFutureDatabaseAdapters = true,
    string? forceCultureThreadInfo = null,
    IKRVNAppleTrackingOnboardingViewController? appleTrackingOnboardingViewController = null,
    bool displayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded = false,
    IContextInitializer? contextInitializer = null)
{
    public readonly IKRVNAppleTrackingOnboardingViewController? AppleTrackingOnboardingViewController = appleTrackingOnboardingViewController;
    public readonly IContextInitializer? ContextInitializer = contextInitializer;

    public string? VXAppId => vxAppId;

    /// <summary>Has no effect. Kept for existing callers.</summary>
    public Mode? Mode => mode;

    public EventHandler<ABTestEventArgs>? OnABTestRegisterSuccessCallback => onABTestRegisterSuccessCallback;

    public EventHandler<ABTestErrorArgs>? OnABTestRegisterFailCallback => onABTestRegisterFailCallback;

    public EventHandler<ABTestEventArgs>? OnABTestExitTestCallback => onABTestExitTestCallback;

    public EventHandler? OnABTestBootFlowCompletedCallback => onABTestBootFlowCompletedCallback;

    public ComplianceServiceConsts.DeleteDataFromDevice? OnDeleteDataFromDeviceCallback => onDeleteDataFromDeviceCallback;

    /// <summary>Has no effect, because the framework has only one kind of database. Kept for existing callers.</summary>
    public bool SkipUsingFutureDatabaseAdapters => skipUsingFutureDatabaseAdapters;

    /// <summary>The name of the culture that the program uses, or "invariant". Null keeps the system's culture.</summary>
    public string? ForceCultureThreadInfo { get; } = string.IsNullOrEmpty(forceCultureThreadInfo) ? null : forceCultureThreadInfo;

    public bool DisplayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded =>
        displayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded;

    public bool Validate() => !string.IsNullOrEmpty(VXAppId);
}
