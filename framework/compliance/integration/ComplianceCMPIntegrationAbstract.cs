using Vrelworks.Framework.Core.Common;
using Flags = Vrelworks.Framework.Services.Compliance.CMPIntegrationFlags;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Determines whether an SDK requires its own consent or only the player's general consent.</summary>
public enum CMPIntegrationMode
{
    Feature = 0,
    Consent = 1,
}

public interface IComplianceCMPIntegration : IComplianceBaseIntegration
{
    /// <summary>The third-party SDK's services in the consent platform's list, or null if the list does not contain the SDK.</summary>
    CMPFeatures[]? SubjectFeatures { get; }

    void SetComplianceService(IComplianceService service);

    void SetCMPService(ICMPService service);
}

/// <summary>
/// Base class of SDK integrations that use the consent platform's data if the GDPR applies to the player. If the platform has not asked the
/// player, the integrations use the consent that the studio has stored.
/// </summary>
public abstract class ComplianceCMPIntegrationAbstract : ComplianceBaseIntegrationAbstract<bool>, IComplianceCMPIntegration
{
    private FeatureAvailabilityData? _features;
    private ConsentStatus? _consent;

    public abstract CMPFeatures[]? SubjectFeatures { get; }

    public override bool IsApplicable => GDPRAdapter is { IsApplicable: true };

    public override bool WasApplicable => GDPRAdapter is { WasApplicable: true };

    protected virtual CMPIntegrationMode Mode => CMPIntegrationMode.Feature;

    protected IGDPRAdapter? GDPRAdapter { get; private set; }

    /// <summary>
    /// Tracks which conditions have been met for deciding whether the SDK has the player's consent. Null until the integration is
    /// initialized.
    /// </summary>
    protected StateBag<Flags>? State { get; private set; }

    public virtual void SetComplianceService(IComplianceService service) => SetService(service);

    public virtual void SetCMPService(ICMPService service) => SetService(service);

    public override void Initialize()
    {
        if (Mode == CMPIntegrationMode.Feature && SubjectFeatures is null or [])
        {
            throw new MissingFieldException("Feature Mode requires to declare SubjectFeatures before the class initialization.");
        }

        if (!ShouldInitialize)
        {
            return;
        }

        // If the integration does not wait for its SDK, the flag of the SDK is set from the start.
        State = new StateBag<Flags>(DependsOnThirdPartyInitialization ? Flags.None : Flags.ThirdPartyHasInitialized);
        InitializeWith(State, () =>
        {
            State.WhenResolved(Flags.GDPRHasResolved, HandleGDPRResolved);
            WhenServiceReady<IComplianceService>(InitializeGDPRAdapter);
            Logger.Debug("Compliance Integration has initialized with Mode: {0}.", Mode);
        });
    }

    public override void Reset()
    {
        if (TryGetCachedService<ICMPService>(out var service))
        {
            service!.OnUpdateFeaturesAvailability -= HandleOnComplianceFeatures;
        }

        base.Reset();
    }

    /// <summary>Called if the GDPR applies to the player.</summary>
    protected virtual void OnGDPRApplicable()
    {
    }

    protected override IStateBagBase? GetStateBagBase() => State;

    protected override void Apply()
    {
        if (!ShouldApply)
        {
            return;
        }

        if (GDPRAdapter is { IsApplicable: false })
        {
            Logger.Debug("CMP integration is not applicable. Resolving now...");
            InvokeResolved();
            return;
        }

        IsAccepted = Mode == CMPIntegrationMode.Consent ? DetermineAcceptanceByConsent() : DetermineAcceptanceByFeatures();
        if (IsAccepted == null)
        {
            InvokeResolved();
            return;
        }

        InvokeApplied(IsAccepted.Value);
    }

    /// <summary>
    /// Continues with the consent that the studio has stored. Called if the integration does not need the consent platform, or if the
    /// platform provides no data.
    /// </summary>
    protected void CompleteFlowWithFallback()
    {
        if (IsApplicable)
        {
            var consent = GDPRAdapter!.Consent;
            if (Mode == CMPIntegrationMode.Consent)
            {
                _consent = consent;
            }
            else
            {
                // Players who have not answered have not denied consent.
                var isAccepted = consent != ConsentStatus.Deny;
                _features = new FeatureAvailabilityData(Array.ConvertAll(
                    SubjectFeatures!, feature => new FeatureData(feature, isAccepted, IsEssential: false, Value: null, Name: null)));
            }
        }

        State!.AddFlag(Flags.FeatureAvailabilityOrConsentDataIsReady);
    }

    private void InitializeGDPRAdapter(IComplianceService service)
    {
        if (service.IsAdapterDisabled<IGDPRAdapter>())
        {
            Logger.Warn("GDPRAdapter has disabled. Resolving the GDPR anyway...");
            State!.AddFlag(Flags.GDPRHasResolved);
            return;
        }

        GDPRAdapter = service.GetAdapter<IGDPRAdapter>();
        GDPRAdapter!.WhenResolved(() =>
        {
            if (GDPRAdapter.IsApplicable)
            {
                OnGDPRApplicable();
            }

            State!.AddFlag(Flags.GDPRHasResolved);
        });
    }

    /// <summary>
    /// Gets the player's decisions from the consent platform, or uses the stored consent if the platform is not in use.
    /// </summary>
    private void HandleGDPRResolved()
    {
        // In consent mode, the general consent that the GDPR adapter has stored is sufficient.
        var needsConsentPlatform = Mode != CMPIntegrationMode.Consent && GDPRAdapter is { IsApplicable: true, UseLegacyConsent: false };
        if (needsConsentPlatform)
        {
            WhenServiceReady<ICMPService>(RequestFeatures);
            return;
        }

        if (GDPRAdapter is { UseLegacyConsent: true })
        {
            Logger.Debug("Using legacy consent without CMP.");
        }

        // The integration waits for all flags, even if it does not use the consent platform.
        State!.AddFlag(Flags.CMPServiceHasInitialized);
        CompleteFlowWithFallback();
    }

    private void RequestFeatures(ICMPService service)
    {
        if (!service.Supports)
        {
            Logger.Debug("CMPService does not support this platform. Fall back will be applied.");
            State!.AddFlag(Flags.CMPServiceHasInitialized);
            CompleteFlowWithFallback();
            return;
        }

        service.OnUpdateFeaturesAvailability += HandleOnComplianceFeatures;
        service.WhenInitialized(isSuccess =>
        {
            State!.AddFlag(Flags.CMPServiceHasInitialized);
            if (!isSuccess)
            {
                CompleteFlowWithFallback();
            }
            else if (service.IsConsentCollected && service.GetFeatureAvailabilityData() is { } features)
            {
                SetFeatures(features);
            }
            else
            {
                // HandleOnComplianceFeatures receives the data later.
                Logger.Debug("CMP Service feature availability data is NOT yet ready.");
            }
        });
    }

    private void HandleOnComplianceFeatures(object? sender, UpdateFeaturesEventArgs args)
    {
        Logger.Debug("New compliance features received.");
        SetFeatures(args.Availability);
    }

    private void SetFeatures(FeatureAvailabilityData features)
    {
        _features = features;
        State!.AddFlag(Flags.FeatureAvailabilityOrConsentDataIsReady);
    }

    private bool? DetermineAcceptanceByConsent()
    {
        if (_consent == null)
        {
            LogMissingData("Consent Status");
            return null;
        }

        Logger.Debug("Applying Compliance to Integration based on Consent...");

        // Players who have not answered have not denied consent.
        return _consent != ConsentStatus.Deny;
    }

    /// <summary>
    /// Returns whether the player has consented to this SDK, according to the consent platform. Returns null if the platform does not list
    /// the SDK.
    /// </summary>
    /// <remarks>If the platform lists several of the SDK's services, only the first one counts.</remarks>
    private bool? DetermineAcceptanceByFeatures()
    {
        if (_features is not { } features)
        {
            LogMissingData("Feature availability");
            return null;
        }

        Logger.Debug("Applying Compliance to Integration based on CMP Features...");
        foreach (var feature in features.Value ?? [])
        {
            if (SubjectFeatures!.Contains(feature.Feature))
            {
                Logger.Warn("Integration CMP Feature Status has been found: {0}", feature.Status);
                return feature.Status;
            }
        }

        Logger.Error(
            "Compliance cannot be applied because Subject Features did not matched with Compliance Data: {0}. Falling back to resolved as default.",
            string.Join(", ", SubjectFeatures!));
        return null;
    }

    private void LogMissingData(string dataName) => Logger.Error(
        dataName + " data did not set at this point. Falling back to default. StateIsResolved={0}, Mode={1}, DependsOnThirdPartyInitialization={2}, "
        + "ThirdPartyInitializationState={3}",
        State!.IsAllResolved,
        Mode,
        DependsOnThirdPartyInitialization,
        ThirdPartyInitializationState);
}

/// <summary>Base class of integrations for SDKs that the consent platform does not list. They use the player's general consent.</summary>
public abstract class ComplianceCMPConsentIntegrationAbstract : ComplianceCMPIntegrationAbstract
{
    public override CMPFeatures[]? SubjectFeatures => null;

    protected override CMPIntegrationMode Mode => CMPIntegrationMode.Consent;
}

public static class UsercentricsConsts
{
    public const string SdkVersion = "2.18.4";
}
