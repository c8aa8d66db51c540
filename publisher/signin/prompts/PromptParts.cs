using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication.Impl;

/// <summary>Validates the arguments of a prompt.</summary>
internal static class PromptParts
{
    /// <summary>Returns whether no argument is null, and logs each one that is.</summary>
    public static bool AreThere(params ReadOnlySpan<(object? Part, string Name)> parts)
    {
        var checks = default(MultiPreconditions);
        foreach (var (part, name) in parts)
        {
            checks.NotNull(part, name);
        }

        return checks.IsSuccessful;
    }
}
