namespace Quenza.Qdk.Services.Common;

/// <summary>Contains the reason why a session is no longer valid.</summary>
public class AuthenticationFailedEventArgs(ZavError zavError, string? errorMessage) : EventArgs
{
    public ZavError ZavError { get; } = zavError;

    public string ErrorMessage { get; } = errorMessage ?? "";
}
