namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The compliance texts in the player's language.</summary>
public interface ILocalization
{
    LocalizationNames Default { get; }

    /// <summary>None until <see cref="Initialize"/>.</summary>
    LocalizationNames? Current { get; }

    bool IsCurrentNonLatinAlphabet { get; }

    /// <summary>Chooses the language, and follows its changes from now on.</summary>
    /// <param name="notifier">Says the language in place of the device.</param>
    /// <exception cref="InvalidOperationException">There are not even English texts.</exception>
    void Initialize(ILocalizationNotifier? notifier);

    /// <summary>Changes the language, and that of all visible texts.</summary>
    void Switch(LocalizationNames name);

    /// <summary>Changes the language of texts that are asked for from now on.</summary>
    bool TrySwitch(LocalizationNames name);

    /// <summary>A text with its arguments filled in; a key without a text comes back in braces.</summary>
    /// <param name="args">In the order in which the text names them. The names of company, game and player are known.</param>
    /// <exception cref="ArgumentException">An argument is missing.</exception>
    string GetDefault(string key, params ReadOnlySpan<object?> args);

    /// <summary>A text whose arguments are filled in by name.</summary>
    LocalizationTextBuilder GetBuilder(string key);

    void RegisterLocalizationView(ILocalizationView view);

    void UnregisterLocalizationView(ILocalizationView view);

    /// <summary>Has all visible texts written anew.</summary>
    void NotifyLocalizationViews();

    LocalizationNames[] GetAllLocalizations();

    /// <summary>Adds texts under new keys to one language.</summary>
    void Extend(LocalizationNames name, IReadOnlyCollection<KeyValuePair<string, string>> values);
}
