namespace Quenza.Core.ErrorHandling;

/// <summary>The result of a check. Converts to true if the check passed.</summary>
public readonly struct PreconditionsResult(string? errorMessage)
{
    /// <summary>The message that describes the failure, or null if the check passed.</summary>
    public string? ErrorMessage { get; } = errorMessage;

    public static implicit operator bool(PreconditionsResult result) => result.ErrorMessage == null;
}

/// <summary>The log category of failed checks.</summary>
public sealed class PreconditionsFail;
