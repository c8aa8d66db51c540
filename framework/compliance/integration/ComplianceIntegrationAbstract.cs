using Vrelworks.Framework.Core.Common;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of SDK integrations that depend on one value, such as a consent.</summary>
public abstract class ComplianceIntegrationAbstract<TData, TFlags> : ComplianceBaseIntegrationAbstract<bool>, IComplianceIntegration<TData>
    where TData : struct
    where TFlags : struct, Enum
{
    public virtual TData? Data { get; private set; }

    /// <summary>
    /// Tracks which conditions have been met for deciding whether the SDK has the player's consent. Null until the integration is
    /// initialized.
    /// </summary>
    protected StateBag<TFlags>? State { get; set; }

    public virtual void SetComplianceService(IComplianceService service) => SetService(service);

    public virtual void SetData(TData? data)
    {
        Logger.Debug("Setting Integration Data: {0}", data);
        Data = data;
        State!.AddFlag(GetConsentSetFlag());
    }

    protected abstract bool IsDataAccepted(TData data);

    /// <summary>Returns the flag that <see cref="SetData"/> sets to indicate that the data is available.</summary>
    protected abstract TFlags GetConsentSetFlag();

    protected override IStateBagBase? GetStateBagBase() => State;

    protected override void Apply()
    {
        if (!ShouldApply)
        {
            return;
        }

        if (Data is not { } data)
        {
            Logger.Error("Compliance data did not set at this point. Falling back to default. StateIsResolved={0}", State!.IsAllResolved);

            // Without data, the SDK is treated as if the player had given consent.
            InvokeApplied(true);
            return;
        }

        InvokeApplied(IsDataAccepted(data));
    }

    protected override void InvokeApplied(bool value)
    {
        IsAccepted = value;
        base.InvokeApplied(value);
    }

    protected override void Restore()
    {
        base.Restore();
        State!.AddFlag(GetConsentSetFlag());
    }
}
