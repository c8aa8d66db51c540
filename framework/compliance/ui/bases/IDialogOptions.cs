using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The data for a dialog, provided by its caller.</summary>
public interface IDialogOptions
{
    bool IsNotEmpty => true;

    /// <summary>Returns whether the options are complete. The dialog opens even if they are not.</summary>
    bool IsValid([NotNullWhen(false)] out string? errorMessage)
    {
        errorMessage = null;
        return true;
    }
}

/// <summary>The options of dialogs that do not need any data.</summary>
public readonly record struct NoOption : IDialogOptions
{
    public static NoOption Default => default;
}
