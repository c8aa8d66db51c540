using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Finds the adapter that is known by an interface; null without one.</summary>
public delegate IComplianceAdapter? GetComplianceAdapterDelegate(Type adapter);

/// <summary>Carries out one policy. Main thread only.</summary>
public interface IComplianceAdapter
{
    /// <summary>Raised at the end of each initialization that finds the adapter not yet initialized, also of a failed one.</summary>
    event EventHandler? OnInitialized;

    /// <summary>Whether the game does without this policy.</summary>
    bool IsDisabled { get; }

    /// <summary>Whether an initialization has succeeded.</summary>
    bool IsInitialized { get; }

    /// <summary>Lets the adapter look for the others that it needs.</summary>
    void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter);

    void Initialize(Action<bool>? onComplete);

    /// <summary>Whether there is something that the backend does not know yet.</summary>
    bool ShouldSynchronize();

    /// <param name="onComplete">Told whether the backend knows it now.</param>
    void Synchronize(Action<bool>? onComplete);

    /// <summary>Notes that the backend has to be told once more, for adapters that can tell it twice.</summary>
    void MarkAsResynchronize();

    /// <summary>Tells the backend once more what the player has decided.</summary>
    void Resynchronize();

    void SetRestInternal(IComplianceRestInternal rest);

    void SetServiceProvider(ComplianceServiceInternalProvider serviceProvider);

    void SetPlatformLayer(IPlatformLayer platformLayer);

    void SetAnalyticsBinding(IAnalyticsBinding analyticsBinding);

    /// <summary>Calls back at once when the adapter is initialized (true), else at the end of the next initialization.</summary>
    bool WhenInitialized(Action onComplete);
}

/// <summary>An adapter that may have to ask the player something, and is resolved once that is settled.</summary>
public interface IInteractiveComplianceAdapter : IComplianceAdapter
{
    event EventHandler? OnResolved;

    bool IsResolved { get; }

    /// <summary>Whether the player must be asked at this start.</summary>
    bool ShouldInteractOnBoot();

    /// <summary>Asks the player.</summary>
    /// <param name="onDismiss">Runs when he is done with it.</param>
    void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss);

    /// <summary>Calls back at once when the adapter is resolved (true), else once when it is.</summary>
    bool WhenResolved(Action onComplete);

    /// <summary>The adapters that must be resolved first.</summary>
    IReadOnlyList<IInteractiveComplianceAdapter> GetDependencies();

    /// <summary>Called once when all of them are resolved, if there are any.</summary>
    void OnPostDependenciesResolve();
}

/// <summary>An adapter whose question nobody may pass without the right answer.</summary>
public interface IGateAdapter : IInteractiveComplianceAdapter
{
    /// <summary>Raised when the question could not be put.</summary>
    event Action? OnQuestionFailed;
}

/// <summary>An adapter whose policy applies to some players only.</summary>
public interface IApplicableAdapter : IComplianceAdapter
{
    bool IsApplicable { get; }

    /// <summary>Whether the policy applied at an earlier start.</summary>
    bool WasApplicable { get; }

    /// <param name="onFailed">Called instead when that cannot be told.</param>
    void CheckIfApplicable(Action<bool> onComplete, Action onFailed);
}

/// <summary>An adapter that keeps a consent.</summary>
public interface IConsentBasedAdapter : IApplicableAdapter
{
    event EventHandler<ConsentChangedEventArgs>? OnConsentChanged;

    ConsentStatus Consent { get; }
}
