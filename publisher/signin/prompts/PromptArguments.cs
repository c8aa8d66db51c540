using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication.Impl;

/// <summary>Validates the arguments of a prompt.</summary>
internal static class PromptArguments
{
    /// <summary>Returns whether all arguments are set. Logs an error for each argument that is null.</summary>
    public static bool AreAllPresent(params ReadOnlySpan<(object? Value, string Name)> arguments)
    {
        var checks = default(MultiPreconditions);
        foreach (var (argument, name) in arguments)
        {
            checks.NotNull(argument, name);
        }

        return checks.IsSuccessful;
    }
}
