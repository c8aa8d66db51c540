using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication.Impl;

/// <summary>Looks whether a prompt was given what it needs.</summary>
internal static class PromptParts
{
    /// <summary>Reports each part that is missing.</summary>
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
