namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Provides the compliance dialog texts in the player's language.</summary>
public interface ILocalization
{
    LocalizationNames Default { get; }

    /// <summary>The current language, or null until <see cref="Initialize"/> is called.</summary>
    LocalizationNames? Current { get; }

    bool IsCurrentNonLatinAlphabet { get; }

    /// <summary>Selects the language, and follows later changes of the language.</summary>
    /// <param name="notifier">Determines the language. If null, the device language is used.</param>
    /// <exception cref="InvalidOperationException">Not even the English texts can be loaded.</exception>
    void Initialize(ILocalizationNotifier? notifier);

    /// <summary>Changes the language and updates all visible texts.</summary>
    void Switch(LocalizationNames name);

    /// <summary>Changes the language of all texts that are requested later. Returns whether the language is available.</summary>
    bool TrySwitch(LocalizationNames name);

    /// <summary>Returns the text for a key, with its arguments filled in. If there is no such text, returns the key in braces.</summary>
    /// <param name="args">
    /// The arguments in the order of the placeholders. The names of the company, game and player are filled in automatically.
    /// </param>
    /// <exception cref="ArgumentException">An argument is missing.</exception>
    string GetDefault(string key, params ReadOnlySpan<object?> args);

    /// <summary>Returns a builder for a text whose arguments are set by name.</summary>
    LocalizationTextBuilder GetBuilder(string key);

    void RegisterLocalizationView(ILocalizationView view);

    void UnregisterLocalizationView(ILocalizationView view);

    /// <summary>Updates the texts of all visible views to the current language.</summary>
    void NotifyLocalizationViews();

    LocalizationNames[] GetAllLocalizations();

    /// <summary>Adds texts to one language. For the current language, throws if one of the keys has already been added.</summary>
    void Extend(LocalizationNames name, IReadOnlyCollection<KeyValuePair<string, string>> values);
}
