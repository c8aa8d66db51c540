using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>What a dialog is about, from whoever asks.</summary>
public interface IDialogOptions
{
    bool IsNotEmpty => true;

    /// <summary>Whether the dialog has all that it needs. It opens in any case.</summary>
    bool IsValid([NotNullWhen(false)] out string? errorMessage)
    {
        errorMessage = null;
        return true;
    }
}

/// <summary>For a dialog that is always the same.</summary>
public readonly record struct NoOption : IDialogOptions
{
    public static NoOption Default => default;
}
