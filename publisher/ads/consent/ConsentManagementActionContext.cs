using Outside.Consent;

namespace Quenza.Ads;

/// <summary>What the consent platform is asked for until it has done it.</summary>
public enum ConsentManagementAction
{
    Initialize = 0,
    RestoreUserSession = 1,
}

/// <summary>One request to the consent platform.</summary>
/// <param name="Callback">Asks the platform. It gets the id, and what to do with a good answer and with a bad one.</param>
/// <param name="ControllerId">By which the platform knows the player; empty where it does not matter.</param>
public sealed record ConsentManagementActionContext(
    ConsentManagementAction ActionType, Action<string, Action<ConsentReadyStatus>, Action<string>> Callback, string ControllerId = "")
{
    /// <summary>How the last try has ended.</summary>
    public CallbackExecutionContext ExecutionContext { get; internal set; } = new(false, null, null);
}

/// <summary>What the consent platform has answered: the player's decisions, or why not.</summary>
/// <param name="HasExecuted">Whether it has answered at all.</param>
public sealed record CallbackExecutionContext(bool HasExecuted, ConsentReadyStatus? Status, string? ErrorMessage);
