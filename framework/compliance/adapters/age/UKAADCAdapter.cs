/*
 * Selects the legacy age gate during initialization, without a request, and shows no dialog of its
 * own. UKAADCAdapterLegacy reads ShouldUseLegacy to decide whether it asks for an age.
 * CheckIfApplicable is a separate path that derives IsApplicable from the fetched Pallix
 * configurations.
 */
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Makes all players use the legacy age gate, which asks them for their age.</summary>
public sealed class UKAADCAdapter : InteractiveComplianceAdapterAbstract, IUKAADCAdapter
{
    private IPallixAdapter? _pallixAdapter;

    public UKAADCAdapter(UKAADCGateParameters gateParameters) => ArgumentNullException.ThrowIfNull(gateParameters);

    public bool ShouldUseLegacy { get; private set; }

    public bool IsApplicable { get; private set; }

    public bool WasApplicable => false;

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter) =>
        _pallixAdapter = ResolveDependency<IPallixAdapter>(getAdapter);

    public override void Initialize(Action<bool>? onComplete)
    {
        logger.Debug("Age assurance will be fallback to legacy because UK Age Assurance disabled.");
        // Set before completion is reported, because UKAADCAdapterLegacy treats any value but true
        // as another gate being in use and then skips its age question.
        ShouldUseLegacy = true;
        DoCompleteInitialization(isSuccess: true, onComplete);
        ResolveIfNoInteractionNeeded();
    }

    public override bool ShouldInteractOnBoot() => IsApplicable;

    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
    }

    public void CheckIfApplicable(Action<bool> onComplete, Action onFailed)
    {
        // ResolveInternalDependencies must have run before this, since the adapter is null until
        // then.
        _pallixAdapter!.WhenConfigsFetched(
            () =>
            {
                // Without a location configuration, both flags keep their values and only onFailed
                // is called.
                if (_pallixAdapter.UAConfig is not { } config)
                {
                    logger.Warn("Failed Age Gate Pallix API.");
                    onFailed();
                    return;
                }

                if (config.IsUK)
                {
                    // A missing configuration or flag counts as not legacy: null or false gives
                    // IsApplicable = true, and only true gives false.
                    IsApplicable = _pallixAdapter.AgeAssuranceConfig?.LegacyAgeGate != true;
                    if (!IsApplicable)
                    {
                        // Players in the United Kingdom have to pass one of the two age gates.
                        ShouldUseLegacy = true;
                    }
                }

                logger.Debug("Pallix Age Gate assignment LegacyAgeGate={0} IsApplicable={1}", ShouldUseLegacy, IsApplicable);
                onComplete(IsApplicable);
            },
            ignoreCache: false);
    }
}
