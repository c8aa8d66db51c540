namespace Quenza.Core.ErrorHandling;

/// <summary>The outcome of a check; it reads as true when the check passed.</summary>
public readonly struct PreconditionsResult(string? errorMessage)
{
    /// <summary>What failed; none when the check passed.</summary>
    public string? ErrorMessage { get; } = errorMessage;

    public static implicit operator bool(PreconditionsResult result) => result.ErrorMessage == null;
}

/// <summary>The category under which failed checks are logged.</summary>
public sealed class PreconditionsFail;
