using Outside.Consent;

namespace Quenza.Ads;

/// <summary>The consent platform operations that are retried if they fail.</summary>
public enum ConsentManagementAction
{
    Initialize = 0,
    RestoreUserSession = 1,
}

/// <summary>A consent platform operation, with the request that starts it and the result of the last attempt.</summary>
/// <param name="Callback">Sends the request. Receives the controller ID, a success callback and an error callback.</param>
/// <param name="ControllerId">The player's ID on the consent platform, or empty if the operation does not need it.</param>
public sealed record ConsentManagementActionContext(
    ConsentManagementAction ActionType, Action<string, Action<ConsentReadyStatus>, Action<string>> Callback, string ControllerId = "")
{
    /// <summary>The outcome of the last attempt: the consent platform's response or an error message.</summary>
    public CallbackExecutionContext ExecutionContext { get; internal set; } = new(HasExecuted: false, Status: null, ErrorMessage: null);
}

/// <summary>The result of a request to the consent platform: the player's decisions if it succeeded, or an error message if not.</summary>
/// <param name="HasExecuted">Whether the platform has responded. False after a timeout.</param>
public sealed record CallbackExecutionContext(bool HasExecuted, ConsentReadyStatus? Status, string? ErrorMessage);
