using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Returns the adapter that is registered for an interface, or null if there is none.</summary>
public delegate IComplianceAdapter? GetComplianceAdapterDelegate(Type adapter);

/// <summary>Implements one policy, such as the terms of service. Must be used on the main thread.</summary>
public interface IComplianceAdapter
{
    /// <summary>Raised at the end of each attempt to initialize the adapter, up to and including the first successful one.</summary>
    event EventHandler? OnInitialized;

    /// <summary>Whether this policy is disabled because the game does not use it.</summary>
    bool IsDisabled { get; }

    /// <summary>Whether the adapter has been initialized successfully.</summary>
    bool IsInitialized { get; }

    /// <summary>Finds the adapters that this adapter needs.</summary>
    void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter);

    void Initialize(Action<bool>? onComplete);

    /// <summary>Returns whether the player's choice still has to be sent to the backend.</summary>
    bool ShouldSynchronize();

    /// <summary>Sends the player's choice to the backend.</summary>
    /// <param name="onComplete">Receives true if the backend knows the choice.</param>
    void Synchronize(Action<bool>? onComplete);

    /// <summary>Marks the player's choice as not sent, so that it is sent again. Adapters that cannot send it twice do nothing.</summary>
    void MarkAsResynchronize();

    /// <summary>Sends the player's choice to the backend again.</summary>
    void Resynchronize();

    void SetRestInternal(IComplianceRestInternal rest);

    void SetServiceProvider(ComplianceServiceInternalProvider serviceProvider);

    void SetPlatformLayer(IPlatformLayer platformLayer);

    void SetAnalyticsBinding(IAnalyticsBinding analyticsBinding);

    /// <summary>
    /// Calls the action at the end of the next initialization, or immediately if the adapter is already initialized. Returns whether the
    /// action was called immediately.
    /// </summary>
    bool WhenInitialized(Action onComplete);
}

/// <summary>An adapter that may have to show a dialog to the player.</summary>
/// <remarks>
/// An adapter is "resolved" when startup no longer has to wait for its dialog: the player has completed it, it is not needed, or startup
/// continues without it after a failure.
/// </remarks>
public interface IInteractiveComplianceAdapter : IComplianceAdapter
{
    event EventHandler? OnResolved;

    /// <summary>
    /// Whether startup no longer has to wait for the adapter's dialog. This does not mean that the player has answered the dialog.
    /// </summary>
    bool IsResolved { get; }

    /// <summary>Returns whether the dialog must be shown during the current startup.</summary>
    bool ShouldInteractOnBoot();

    /// <summary>Adds the adapter's dialog to the dialog queue.</summary>
    /// <param name="onDismiss">Called when the player has completed the dialog.</param>
    void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss);

    /// <summary>
    /// Calls the action when the adapter is resolved (see <see cref="IsResolved"/>), or immediately if it already is. Returns whether the
    /// action was called immediately.
    /// </summary>
    bool WhenResolved(Action onComplete);

    /// <summary>Returns the adapters that must be resolved (see <see cref="IsResolved"/>) before this adapter shows its dialog.</summary>
    IReadOnlyList<IInteractiveComplianceAdapter> GetDependencies();

    /// <summary>Called when all adapters from <see cref="GetDependencies"/> are resolved. Not called if there are none.</summary>
    void OnPostDependenciesResolve();
}

/// <summary>An adapter whose dialog the player must complete before they can play.</summary>
public interface IMandatoryDialogAdapter : IInteractiveComplianceAdapter
{
    /// <summary>Raised when the dialog could not be shown.</summary>
    event Action? OnMandatoryDialogFailed;
}

/// <summary>An adapter whose policy applies only to some players.</summary>
public interface IApplicableAdapter : IComplianceAdapter
{
    bool IsApplicable { get; }

    /// <summary>Whether this adapter's policy applied to the player at the previous start of the game.</summary>
    /// <remarks>
    /// Only <see cref="ICCPAAdapter"/> returns this reliably. All other adapters overwrite the value of the previous start before it can be
    /// read, or always return false.
    /// </remarks>
    bool WasApplicable { get; }

    /// <summary>Determines whether this adapter's policy applies to the player.</summary>
    /// <param name="onFailed">Called instead of <paramref name="onComplete"/> if this cannot be determined.</param>
    void CheckIfApplicable(Action<bool> onComplete, Action onFailed);
}

/// <summary>An adapter that stores the player's consent.</summary>
public interface IConsentBasedAdapter : IApplicableAdapter
{
    event EventHandler<ConsentChangedEventArgs>? OnConsentChanged;

    ConsentStatus Consent { get; }
}
