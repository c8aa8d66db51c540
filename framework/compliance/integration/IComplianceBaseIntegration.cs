namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The result of the initialization of a third-party SDK.</summary>
public enum ThirdPartyInitializationState
{
    Success = 0,
    Failure = 1,
}

/// <summary>Determines once per start whether a third-party SDK has the player's consent. Must be used on the main thread.</summary>
public interface IComplianceBaseIntegration
{
    /// <summary>Raised once, when it is first decided whether the third-party SDK has the player's consent.</summary>
    event EventHandler? OnAppliedInitially;

    event EventHandler? OnApplied;

    /// <summary>Raised when the integration has finished, even if no decision about the player's consent was necessary.</summary>
    event EventHandler? OnResolved;

    bool DependsOnThirdPartyInitialization { get; }

    ThirdPartyInitializationState? ThirdPartyInitializationState { get; }

    bool IsApplied { get; }

    /// <summary>Whether the integration has finished, with or without a decision about the player's consent.</summary>
    bool IsResolved { get; }

    /// <summary>Whether the third-party SDK has the player's consent. Null if this is undecided, or if no decision was necessary.</summary>
    bool? IsAccepted { get; }

    bool IsApplicable { get; }

    bool WasApplicable { get; }

    /// <summary>Starts waiting for the data that determines whether the third-party SDK has the player's consent.</summary>
    void Initialize();

    /// <summary>Deletes the decision about the player's consent and removes all event handlers.</summary>
    void Reset();

    void SetThirdPartyInitializationState(ThirdPartyInitializationState state);

    /// <summary>
    /// Calls the callback when the integration has finished, or immediately if it already has. Returns whether the callback was called
    /// immediately.
    /// </summary>
    bool WhenResolved(Action? callback);
}

/// <summary>An SDK integration that depends on one value, such as a consent.</summary>
public interface IComplianceIntegration<TData> : IComplianceBaseIntegration
    where TData : struct
{
    TData? Data { get; }

    void SetComplianceService(IComplianceService service);

    void SetData(TData? data);
}
