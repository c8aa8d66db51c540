using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Combines several SDK integrations. The SDK has the player's consent only if all integrations that apply to the player have it.
/// </summary>
public abstract class ComplianceChainIntegration : ComplianceBaseIntegrationAbstract<bool>
{
    private readonly List<IComplianceBaseIntegration> _integrations = [];

    [SuppressMessage("Usage", "CA2214:Do not call overridable methods in constructors", Justification = "The integrations must be known from the start.")]
    protected ComplianceChainIntegration()
    {
        SetupIntegrations();
        if (_integrations.Count == 0)
        {
            throw new InvalidOperationException("Cannot continue because there is no single integration defined into Chain Integration.");
        }
    }

    public IComplianceBaseIntegration[] GetIntegrations() => [.. _integrations];

    public override void Initialize()
    {
        if (!ShouldInitialize)
        {
            Logger.Warn("Chain Compliance has initialized already.");
            return;
        }

        foreach (var integration in _integrations)
        {
            integration.WhenResolved(Apply);
            integration.Initialize();
        }

        IsInitialized = true;
        Logger.Debug("Chain Compliance has been initialized");
    }

    public override void SetThirdPartyInitializationState(ThirdPartyInitializationState state) =>
        _integrations.ForEach(integration => integration.SetThirdPartyInitializationState(state));

    /// <summary>Adds the integrations in order. Called before the constructor of the derived class runs.</summary>
    protected abstract void SetupIntegrations();

    protected virtual void AddIntegration(IComplianceBaseIntegration integration)
    {
        ArgumentNullException.ThrowIfNull(integration);
        if (_integrations.Exists(other => other.GetType() == integration.GetType()))
        {
            Logger.Error("Cannot add an integration twice.");
            return;
        }

        _integrations.Add(integration);
    }

    /// <summary>
    /// Called each time one of the integrations has finished. After the last one, combines their decisions about the player's consent.
    /// </summary>
    /// <remarks>
    /// If none of them applies to the player any more, but one applied at the previous start, the earlier decision is undone instead.
    /// </remarks>
    protected override void Apply()
    {
        if (!ShouldApply)
        {
            return;
        }

        var unresolvedIntegration = _integrations.Find(static integration => !integration.IsResolved);
        if (unresolvedIntegration != null)
        {
            Logger.Debug("Integration is not yet resolved: '{0}'", unresolvedIntegration.GetType().Name);
            return;
        }

        foreach (var integration in _integrations)
        {
            var integrationName = integration.GetType().Name;
            if (integration.IsApplicable)
            {
                Logger.Debug("Integration acceptance status: '{0}' = {1}", integrationName, integration.IsAccepted);
            }
            else
            {
                Logger.Debug("Integration is not applicable: '{0}' (Was Applicable: {1})", integrationName, integration.WasApplicable);
            }
        }

        var applicableIntegrations = _integrations.FindAll(static integration => integration.IsApplicable);
        if (applicableIntegrations.Count > 0)
        {
            var isAccepted = applicableIntegrations.TrueForAll(static integration => integration.IsAccepted == true);
            Logger.Debug("Final conclusion about acceptance: {0}", isAccepted);
            InvokeApplied(isAccepted);
        }
        else if (_integrations.Exists(static integration => integration.WasApplicable))
        {
            Logger.Debug("Final conclusion is to Restore");
            InvokeRestored();
        }
        else
        {
            Logger.Debug("No applicable integration has found. Resolving...");
            InvokeResolved();
        }
    }
}
