using Vrelworks.Framework.Core.Common;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of SDK integrations that depend on the remote configuration of the policies.</summary>
public abstract class CompliancePallixIntegrationAbstract<TType> : ComplianceBaseIntegrationAbstract<TType>
{
    private StateBag<PallixIntegrationFlags>? _state;

    /// <summary>The adapter for the remote configuration, or null if the game does not use it.</summary>
    protected IPallixAdapter? PallixAdapter { get; private set; }

    public override void Initialize()
    {
        if (!ShouldInitialize)
        {
            return;
        }

        // If the integration does not wait for its SDK, the flag of the SDK is set from the start.
        _state = new StateBag<PallixIntegrationFlags>(
            DependsOnThirdPartyInitialization ? PallixIntegrationFlags.None : PallixIntegrationFlags.ThirdPartyHasInitialized);
        InitializeWith(_state, () => WhenServiceReady<IComplianceService>(service =>
        {
            if (service.IsAdapterDisabled<IPallixAdapter>())
            {
                Logger.Warn("PallixAdapter has disabled.");
                AddResolvedFlag();
                return;
            }

            PallixAdapter = service.GetAdapter<IPallixAdapter>();
            PallixAdapter!.WhenConfigsFetched(AddResolvedFlag, ignoreCache: false);
        }));

        void AddResolvedFlag() => _state.AddFlag(PallixIntegrationFlags.PallixResolved);
    }

    protected override IStateBagBase? GetStateBagBase() => _state;

    protected override void OnRestore() => throw new InvalidOperationException("Cannot use Restore for this adapter.");
}
