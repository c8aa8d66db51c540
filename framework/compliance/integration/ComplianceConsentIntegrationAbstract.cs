using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Common;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of SDK integrations that depend on one consent of the player, such as GDPR consent.</summary>
public abstract class ComplianceConsentIntegrationAbstract<TConsentAdapter>
    : ComplianceIntegrationAbstract<ConsentStatus, ConsentIntegrationFlags>
    where TConsentAdapter : class, IConsentBasedAdapter
{
    public override bool IsApplicable => ConsentAdapter is { IsApplicable: true };

    public override bool WasApplicable => ConsentAdapter is { WasApplicable: true };

    protected TConsentAdapter? ConsentAdapter { get; private set; }

    public override void Initialize()
    {
        if (!ShouldInitialize)
        {
            return;
        }

        // If the integration does not wait for its SDK, the flag of the SDK is set from the start.
        State = new StateBag<ConsentIntegrationFlags>(
            DependsOnThirdPartyInitialization ? ConsentIntegrationFlags.None : ConsentIntegrationFlags.ThirdPartyHasInitialized);
        InitializeWith(State, () =>
        {
            State.WhenResolved(ConsentIntegrationFlags.ConsentAdapterHasResolved, HandleConsentAdapterResolved);
            InitializeConsentAdapter();
            Logger.Debug("Compliance Integration has initialized.");
        });
    }

    public override void Reset()
    {
        base.Reset();
        if (ConsentAdapter != null)
        {
            ConsentAdapter.OnConsentChanged -= HandleOnConsentChanged;
        }
    }

    protected virtual void InitializeConsentAdapter()
    {
        WhenServiceReady<IComplianceService>(_ =>
        {
            if (!TryCreateConsentAdapter(out var adapter))
            {
                AddResolvedFlag();
                return;
            }

            ConsentAdapter = adapter;
            adapter.OnConsentChanged += HandleOnConsentChanged;
            if (adapter is IInteractiveComplianceAdapter interactiveAdapter)
            {
                interactiveAdapter.WhenResolved(AddResolvedFlag);
            }
            else
            {
                adapter.WhenInitialized(AddResolvedFlag);
            }

            void AddResolvedFlag() => State!.AddFlag(ConsentIntegrationFlags.ConsentAdapterHasResolved);
        });
    }

    protected virtual bool TryCreateConsentAdapter([NotNullWhen(true)] out TConsentAdapter? adapter)
    {
        adapter = null;
        if (!TryGetCachedService<IComplianceService>(out var service))
        {
            Logger.Warn("Cannot found cached 'IComplianceService' service.");
            return false;
        }

        if (service!.IsAdapterDisabled<TConsentAdapter>())
        {
            Logger.Warn("'{0}' Consent Adapter is NOT enabled. Please check your ContextInitializer(s).", typeof(TConsentAdapter).Name);
            return false;
        }

        if (service.TryGetAdapter<TConsentAdapter>(out var foundAdapter))
        {
            adapter = foundAdapter;
            return true;
        }

        Logger.Error("Cannot find the Consent adapter: '{0}'", typeof(TConsentAdapter).Name);
        return false;
    }

    /// <summary>
    /// Stores a changed consent. If the SDK has already received the player's consent, it receives the change only at the next start.
    /// </summary>
    protected virtual void HandleOnConsentChanged(object? sender, ConsentChangedEventArgs args)
    {
        Logger.Debug("New compliance consent received.");
        SetData(args.Consent);
    }

    /// <summary>
    /// Passes the player's consent to the integration, or null if the policy does not apply. If the policy applied at the previous start
    /// but no longer does, resets the third-party SDK instead.
    /// </summary>
    protected virtual void HandleConsentAdapterResolved()
    {
        if (ConsentAdapter == null)
        {
            Logger.Error("ConsentAdapter should not have been null at this point.");
            SetData(null);
        }
        else if (ConsentAdapter.IsApplicable)
        {
            SetData(ConsentAdapter.Consent);
        }
        else if (ConsentAdapter.WasApplicable)
        {
            Logger.Debug("Undoing Compliance from the Integration because it was previously applicable. Now it is not...");
            Restore();
        }
        else
        {
            Logger.Debug("Compliance cannot be applicable for the integration. Applicable=False, WasApplicable=False");
            SetData(null);
        }
    }

    /// <summary>Returns true unless the player has denied consent. Players who have not answered have not denied it.</summary>
    protected override bool IsDataAccepted(ConsentStatus data) => data != ConsentStatus.Deny;

    protected override ConsentIntegrationFlags GetConsentSetFlag() => ConsentIntegrationFlags.ConsentDataIsReady;

    /// <summary>
    /// Passes the player's consent to the SDK. If no consent is stored, completes the integration without passing anything.
    /// </summary>
    protected override void Apply()
    {
        if (!ShouldApply)
        {
            return;
        }

        if (Data == null)
        {
            Logger.Debug("Consent Data is not provided. Resolving now...");
            InvokeResolved();
            return;
        }

        Logger.Debug("Applying Final Consent Value: {0}", Data);
        base.Apply();
    }
}
