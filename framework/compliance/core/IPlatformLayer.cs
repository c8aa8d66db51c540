using Vrelworks.Framework.Services.Compliance.UI;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The language of the device, as far as there are texts in it.</summary>
/// <param name="IsResolved">Whether there are texts in the device's own language; otherwise the name is English.</param>
public readonly record struct LanguageResolveData(LocalizationNames Name, bool IsResolved);

/// <summary>What the compliance service needs of the engine.</summary>
public interface IPlatformLayer
{
    /// <summary>Raised when the device has another language after a pause.</summary>
    event EventHandler<LanguageResolveData>? OnSystemLanguageChanged;

    /// <summary>The name of the game.</summary>
    string AppName { get; }

    /// <summary>None until <see cref="Initialize"/>.</summary>
    LanguageResolveData? Language { get; }

    void Initialize(Settings context);

    /// <summary>A new, hidden root for dialogs, or none when it cannot be made.</summary>
    IDialogRootViewController? LoadDialogRootView();

    /// <summary>Reads a text that comes with the game; false, and an empty one, when there is none.</summary>
    bool TryLoadTextResource(string path, out string text);

    bool IsInternetReachable();

    void OpenURL(string url);

    void Quit();

    /// <summary>The name of the device's language, such as "ChineseSimplified".</summary>
    string GetSystemLanguage();
}
