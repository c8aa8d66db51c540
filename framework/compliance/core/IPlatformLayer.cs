using Vrelworks.Framework.Services.Compliance.UI;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The language in which dialogs are shown.</summary>
/// <param name="IsResolved">Whether there are texts in the device's language. If not, <paramref name="Name"/> is English.</param>
public readonly record struct LanguageResolveData(LocalizationNames Name, bool IsResolved);

/// <summary>The functions of the engine that the compliance service uses.</summary>
public interface IPlatformLayer
{
    /// <summary>Raised when the device language has changed while the game was paused.</summary>
    event EventHandler<LanguageResolveData>? OnSystemLanguageChanged;

    /// <summary>The name of the game.</summary>
    string AppName { get; }

    /// <summary>The language in which dialogs are shown. Null until <see cref="Initialize"/> is called.</summary>
    LanguageResolveData? Language { get; }

    void Initialize(Settings context);

    /// <summary>Creates a hidden root view for dialogs. Returns null if this fails.</summary>
    IDialogRootViewController? LoadDialogRootView();

    /// <summary>Reads a text file that is included in the game. If the file is missing, returns false and an empty string.</summary>
    bool TryLoadTextResource(string path, out string text);

    bool IsInternetReachable();

    void OpenURL(string url);

    void Quit();

    /// <summary>Returns the name of the device's language, such as "ChineseSimplified".</summary>
    string GetSystemLanguage();
}
