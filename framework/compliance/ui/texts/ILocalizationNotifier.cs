using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Provides the language that the game has selected for the compliance texts, instead of the device's language.</summary>
public interface ILocalizationNotifier
{
    /// <summary>Raised with the new language, or with null to return to English.</summary>
    event EventHandler<LocalizationNames?>? OnChanged;

    /// <summary>Returns the requested language, or null if none is requested.</summary>
    LocalizationNames? GetName();
}

/// <summary>Base class of localization notifiers for games in which players select the language themselves.</summary>
public abstract class LocalizationNotifierAbstract : ILocalizationNotifier
{
    private readonly Logger _logger = Logger.Factory.Create<ILocalizationNotifier>();

    public event EventHandler<LocalizationNames?>? OnChanged;

    public abstract LocalizationNames? GetName();

    protected static LocalizationNames? GetNameFromLanguageCode(string? languageCode) =>
        LocalizationConfig.TryGetFromLanguageCode(languageCode, out var info) ? info.Name : null;

    protected virtual void InvokeChangeByLanguageCode(string? languageCode)
    {
        var name = GetNameFromLanguageCode(languageCode);
        _logger.Debug("Notifying language change with language code: '{0}' as '{1}'", languageCode, name);
        OnChanged?.Invoke(this, name);
    }

    protected virtual void InvokeChange(LocalizationNames? name)
    {
        _logger.Debug("Notifying language change with name: '{0}'", name);
        OnChanged?.Invoke(this, name);
    }
}
