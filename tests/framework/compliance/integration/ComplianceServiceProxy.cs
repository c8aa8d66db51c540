/*
 * Provides a compliance service and adapters that tests control completely. CreateService gives
 * the adapters to a proxy, and a call to one of the service's generic methods then arrives in
 * Invoke, which looks for an adapter of the requested type. The adapters leave the timing to the
 * test: it calls Resolve on the consent adapter and DeliverSettings on the settings adapter once
 * the integration is listening.
 */
using System.Reflection;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Framework.Tests.Compliance;

/// <summary>Creates a compliance service that has only the given adapters. All others are disabled.</summary>
public class ComplianceServiceProxy : DispatchProxy
{
    /// <summary>
    /// Filled in by CreateService, because DispatchProxy creates the object through a constructor
    /// without parameters.
    /// </summary>
    private IComplianceAdapter[] _adapters = [];

    public static IComplianceService CreateService(params IComplianceAdapter[] adapters)
    {
        // The generated object implements the interface and also derives from this class, so it
        // can be cast to receive its adapters.
        var service = Create<IComplianceService, ComplianceServiceProxy>();
        ((ComplianceServiceProxy)(object)service)._adapters = adapters;
        return service;
    }

    /// <summary>Implements the generic methods that find an adapter by its type.</summary>
    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
    {
        // The type argument says which adapter is wanted, so only generic methods can be answered.
        var requestedType = targetMethod!.GetGenericArguments()[0];
        // The first match in the given order wins. One FakeConsentAdapter is found both as
        // ICCPAAdapter and as IGDPRAdapter.
        var adapter = _adapters.FirstOrDefault(requestedType.IsInstanceOfType);
        switch (targetMethod.Name)
        {
            case nameof(IComplianceService.IsAdapterDisabled):
                return adapter == null;
            case nameof(IComplianceService.GetAdapter):
                return adapter;
            case nameof(IComplianceService.TryGetAdapter):
                // DispatchProxy copies the changed array entry back to the caller's out argument.
                args![0] = adapter;
                return adapter != null;
            default:
                throw new NotSupportedException(targetMethod.Name);
        }
    }
}

/// <summary>A consent adapter for European and Californian law, whose state is set by the test.</summary>
internal sealed class FakeConsentAdapter : InteractiveComplianceAdapterAbstract, ICCPAAdapter, IGDPRAdapter
{
    public event EventHandler<ConsentChangedEventArgs>? OnConsentChanged;

    public ConsentStatus Consent { get; set; }

    public bool IsApplicable { get; init; }

    public bool WasApplicable { get; init; }

    public bool CanShowDialog => false;

    public bool IsApplicabilityKnown => true;

    public bool UseLegacyConsent { get; set; }

    /// <summary>
    /// Stores the consent before it raises the event, so listeners that read Consent see the new
    /// value. It does not resolve the adapter.
    /// </summary>
    public void ChangeConsent(ConsentStatus consent)
    {
        Consent = consent;
        OnConsentChanged?.Invoke(this, new ConsentChangedEventArgs(consent, ConsentDetail.None));
    }

    public void Resolve() => DoResolve();

    public override void Initialize(Action<bool>? onComplete) => DoCompleteInitialization(isSuccess: true, onComplete);

    public override bool ShouldInteractOnBoot() => false;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss) => throw new NotSupportedException();

    public void EnqueueSettingsDialog(IDialogManager dialogManager, Action? onDismiss, Action? onFailedToShow) =>
        throw new NotSupportedException();

    public void SetUseLegacyConsent(bool value) => UseLegacyConsent = value;

    /// <summary>
    /// Answers before it returns, and never calls onFailed.
    /// </summary>
    public void CheckIfApplicable(Action<bool> onComplete, Action onFailed) => onComplete(IsApplicable);
}

/// <summary>Provides the given remote settings when the test calls <see cref="DeliverSettings"/>.</summary>
internal sealed class FakeSettingsAdapter(PallixUAConfig? settings) : ComplianceAdapterAbstract, IPallixAdapter
{
    private Action? _onFetched;

    public event EventHandler? OnConfigsFetched;

    public PallixUAConfig? UAConfig => settings;

    public PallixCCPAConfig? CCPAConfig => null;

    public PallixVPPAConfig? VPPAConfig => null;

    public PallixUKAADCConfig? UKAADCConfig => null;

    public PallixCMPConfig? CMPConfig => null;

    public PallixAgeAssuranceConfig? AgeAssuranceConfig => null;

    public bool DidQueriedOnce => true;

    /// <summary>
    /// Raises the event first, then runs the stored callbacks. They are kept, so a second call runs
    /// them again.
    /// </summary>
    public void DeliverSettings()
    {
        OnConfigsFetched?.Invoke(this, EventArgs.Empty);
        _onFetched?.Invoke();
    }

    public override void Initialize(Action<bool>? onComplete) => DoCompleteInitialization(isSuccess: true, onComplete);

    /// <summary>
    /// Only stores the callback, whatever ignoreCache says. One that is added after DeliverSettings
    /// waits for the next delivery.
    /// </summary>
    public bool WhenConfigsFetched(Action onFetched, bool ignoreCache)
    {
        _onFetched += onFetched;
        return false;
    }

    public void SetForceInvokeWhenCallsAfterQueryMade(bool value)
    {
    }

    public void ForceFetchConfigs()
    {
    }
}

/// <summary>
/// The tests use three combinations: both true if consent is required, only enableCMPConsent if it
/// is not required for this player, and both false if it is not requested at all.
/// </summary>
internal sealed class FakeUAConfig(bool enableCMPConsent, bool isGDPRUser) : PallixUAConfig
{
    public override bool EnableCMPConsent => enableCMPConsent;

    public override bool IsGDPRUser => isGDPRUser;
}
