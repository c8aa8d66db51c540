namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How an outside SDK has started.</summary>
public enum ThirdPartyInitializationState
{
    Success = 0,
    Failure = 1,
}

/// <summary>Tells the wrapper of an outside SDK, once, whether and with which consent the SDK may start. Main thread only.</summary>
public interface IComplianceBaseIntegration
{
    /// <summary>Raised at the first decision.</summary>
    event EventHandler? OnAppliedInitially;

    event EventHandler? OnApplied;

    /// <summary>Raised once nothing is left to wait for, with or without a decision.</summary>
    event EventHandler? OnResolved;

    bool DependsOnThirdPartyInitialization { get; }

    ThirdPartyInitializationState? ThirdPartyInitializationState { get; }

    bool IsApplied { get; }

    bool IsResolved { get; }

    /// <summary>The decision; none where there was nothing to decide.</summary>
    bool? IsAccepted { get; }

    bool IsApplicable { get; }

    bool WasApplicable { get; }

    /// <summary>Begins to wait for all that the decision needs.</summary>
    void Initialize();

    /// <summary>Forgets the decision and everybody who waits for it.</summary>
    void Reset();

    void SetThirdPartyInitializationState(ThirdPartyInitializationState state);

    /// <summary>Calls back at once when all is resolved (true), else once when it is.</summary>
    bool WhenResolved(Action? callback);
}

/// <summary>An integration whose decision hangs on one value.</summary>
public interface IComplianceIntegration<TData> : IComplianceBaseIntegration
    where TData : struct
{
    TData? Data { get; }

    void SetComplianceService(IComplianceService service);

    void SetData(TData? data);
}
