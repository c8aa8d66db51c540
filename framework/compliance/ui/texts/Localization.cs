/*
 * Loads the compliance texts of one language at a time and hands them out with their arguments
 * filled in. Initialize takes the language from the notifier, the stored choice or the device,
 * falls back to English, and subscribes to later changes. The change handlers call Switch, which
 * lets TrySwitch replace the provider and then updates the visible views. Text requests go through
 * CreateBuilder, which reads from the current provider, and SetDefaultArguments. Until a first
 * switch succeeds there is no provider, and each key comes back in braces.
 */
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="ILocalization"/>
/// <remarks>Must be used on the main thread.</remarks>
public sealed class Localization(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer) : ILocalization
{
    /// <summary>
    /// Holds the name of the enum member chosen through a notifier. Changes of the device language
    /// are not stored.
    /// </summary>
    private const string LanguagePersistencyKey = ComplianceServiceConsts.PersistencyNameForLocalizationBridge;
    private readonly Logger _logger = Logger.Factory.Create<Localization>();
    private readonly List<ILocalizationView> _registeredViews = [];
    /// <summary>
    /// Texts from Extend, kept for each language because TrySwitch creates a new provider on a
    /// change and has to add them again.
    /// </summary>
    private readonly Dictionary<LocalizationNames, List<KeyValuePair<string, string>>> _extendedLocalizationValues = [];
    private readonly LocalizationDefaultArgumentProvider _defaultArgumentProvider = new(serviceProvider, platformLayer);
    private ILocalizationProvider? _provider;

    public LocalizationNames Default => LocalizationNames.EN;

    public LocalizationNames? Current => _provider?.Name;

    public bool IsCurrentNonLatinAlphabet => _provider?.IsNonLatinAlphabet == true;

    public void Initialize(ILocalizationNotifier? notifier)
    {
        // Both methods subscribe before anything is loaded, so later changes are followed even if
        // English has to be used for now.
        var requestedLanguage = notifier != null ? FollowNotifier(notifier) : FollowSystemLanguage();
        if (requestedLanguage != null && TrySwitch(requestedLanguage.Value))
        {
            return;
        }

        _logger.Debug("Trying to initialize Default language.");
        if (!TrySwitch(Default))
        {
            throw new InvalidOperationException("COULD NOT create localization instances. Cannot continue!");
        }
    }

    public void Switch(LocalizationNames name)
    {
        // TrySwitch also returns true for the language already in use, so the visible views are
        // updated in that case too.
        if (TrySwitch(name))
        {
            _logger.Debug("Switching by System Language has succeed. New Language={0}", Current);
            NotifyLocalizationViews();
        }
        else
        {
            _logger.Error("Switching by System Language has failed. Language={0}. Please contact with Infra team.", name);
        }
    }

    public bool TrySwitch(LocalizationNames name)
    {
        // Before the first load Current is null and equals no name, so the first switch goes on to
        // load a provider.
        if (Current == name)
        {
            _logger.Debug("Tried to switch on the same language.");
            return true;
        }

        try
        {
            var provider = LocalizationFactory.CreateProvider(name);
            if (_extendedLocalizationValues.TryGetValue(name, out var values))
            {
                // The provider is new and holds no added texts yet, so a key that occurs twice in
                // the list does not throw here. Its first text is kept.
                provider.Extend(values);
            }

            // Assigned only after loading and extending have succeeded, so a failed switch leaves
            // the former language in use.
            _provider = provider;
            _logger.Debug("Switch to '{0}' localization succeed.", name);
            return true;
        }
        catch (Exception e) when (e is InvalidOperationException or MissingMemberException)
        {
            // A failed load arrives as InvalidOperationException, a name without an entry in
            // LocalizationConfig as MissingMemberException. Other exceptions reach the caller.
            _logger.Error(e.Message, e);
            return false;
        }
    }

    public string GetDefault(string key, params ReadOnlySpan<object?> args)
    {
        var builder = CreateBuilder(key);
        // SetArguments logs a warning for a text without arguments, so it is called only if there
        // are some.
        if (builder.ArgumentNames.Count > 0)
        {
            // Values go by position, including those filled in automatically. For
            // Sunset_Phase1_Body, the arguments null and "soon" put "soon" into {1}, and the app
            // name then replaces the null in {0}.
            builder.SetArguments(args);

            // The names of the company, game and player are always filled in, even if the caller has provided other values for them.
            SetDefaultArguments(builder);
            // A missing argument is logged here, and Get then throws for it.
            if (!builder.IsValid(out var errorMessage))
            {
                _logger.Error(errorMessage!);
            }
        }

        return builder.Get();
    }

    /// <summary>
    /// The automatic values are set first, so here, unlike in GetDefault, the caller can replace
    /// them by name.
    /// </summary>
    public LocalizationTextBuilder GetBuilder(string key) => SetDefaultArguments(CreateBuilder(key));

    public void RegisterLocalizationView(ILocalizationView view)
    {
        // A view registered twice would be localized twice on each change.
        if (!_registeredViews.Contains(view))
        {
            _registeredViews.Add(view);
        }
    }

    public void UnregisterLocalizationView(ILocalizationView view) => _registeredViews.Remove(view);

    public void NotifyLocalizationViews()
    {
        // Works on a copy, so a view may register or unregister views while it is being localized.
        foreach (var view in _registeredViews.Where(static view => view.IsVisible).ToArray())
        {
            try
            {
                view.Localize(this);
            }
            catch (Exception e)
            {
                // Catching per view lets the remaining views still be updated.
                _logger.Error($"An error occurred while localization the view. View={view}, Message={e.Message}", e);
            }
        }
    }

    public LocalizationNames[] GetAllLocalizations() => Enum.GetValues<LocalizationNames>();

    public void Extend(LocalizationNames name, IReadOnlyCollection<KeyValuePair<string, string>> values)
    {
        if (values is not { Count: > 0 })
        {
            throw new ArgumentNullException(nameof(values));
        }

        if (!_extendedLocalizationValues.TryGetValue(name, out var extendedValues))
        {
            extendedValues = [];
            _extendedLocalizationValues[name] = extendedValues;
        }

        // Stored first, so texts for a language that is not in use wait here until TrySwitch loads
        // it.
        extendedValues.AddRange(values);

        // Throws an exception if one of the keys has already been added. The other texts are then available only after the next change of
        // language.
        if (Current == name)
        {
            _provider!.Extend(values);
        }
    }

    private LocalizationNames? FollowNotifier(ILocalizationNotifier notifier)
    {
        // Removing the handler first keeps it from being attached twice if Initialize is called
        // again with the same notifier.
        notifier.OnChanged -= HandleNotifierChange;
        notifier.OnChanged += HandleNotifierChange;
        var language = notifier.GetName();
        // True whenever the notifier requests no language, even if storage then has none either.
        var isFromStorage = language == null;
        language ??= ReadStoredLanguage();
        _logger.Debug("Notifier has been set. Using Notifier handler with current name: '{0}', From Database={1}.", language, isFromStorage);
        return language;
    }

    private LocalizationNames? FollowSystemLanguage()
    {
        platformLayer.OnSystemLanguageChanged -= HandleSystemLanguageChange;
        platformLayer.OnSystemLanguageChanged += HandleSystemLanguageChange;
        // An unresolved device language gives null, which makes Initialize use English.
        LocalizationNames? language = platformLayer.Language is { IsResolved: true } systemLanguage ? systemLanguage.Name : null;
        _logger.Debug("No notifier has been set. Using Device language handler with current name: '{0}'", language);
        return language;
    }

    private LocalizationTextBuilder CreateBuilder(string key)
    {
        if (string.IsNullOrEmpty(key))
        {
            throw new ArgumentNullException(nameof(key));
        }

        var localizedText = _provider?.Get(key);
        if (localizedText == null)
        {
            _logger.Error("'{0}' Localization key is not FOUND.", key);
            // Without argument names the builder does not format the text, so the braces are kept:
            // the key Foo gives "{Foo}".
            return new LocalizationTextBuilder(key, $"{{{key}}}");
        }

        var argumentNames = LocalizationKeyConfig.TryGetArgumentInfo(key, out var argumentInfo) ? argumentInfo.RequiredArgumentNames : [];
        return new LocalizationTextBuilder(key, localizedText, argumentNames);
    }

    private LocalizationTextBuilder SetDefaultArguments(LocalizationTextBuilder builder)
    {
        foreach (var argumentName in builder.ArgumentNames)
        {
            // Names without an automatic value, such as Phase2StartDate, are left for the caller
            // to set.
            if (_defaultArgumentProvider.TryGet(argumentName, out var value))
            {
                builder.SetArgument(argumentName, value);
            }
        }

        return builder;
    }

    private LocalizationNames? ReadStoredLanguage()
    {
        var storedName = serviceProvider.Persistency.GetString(LanguagePersistencyKey, null);
        // The cast to a nullable type makes an absent or unknown name give null. Without it,
        // FirstOrDefault would return EN, the member with the value 0. The comparison is
        // case-sensitive.
        return GetAllLocalizations().Cast<LocalizationNames?>().FirstOrDefault(name => name.ToString() == storedName);
    }

    private void HandleSystemLanguageChange(object? sender, LanguageResolveData language)
    {
        // An unresolved language keeps the current one, whereas null from a notifier switches to
        // English.
        if (language.IsResolved)
        {
            Switch(language.Name);
        }
        else
        {
            _logger.Error("Switching by System Language has failed.");
        }
    }

    /// <summary>Switches to the language that the game has selected, and stores the language for the next start.</summary>
    private void HandleNotifierChange(object? sender, LocalizationNames? language)
    {
        if (language == null)
        {
            _logger.Error("Switching by Notifier has failed. Switching to default...");
            Switch(Default);
            // With no stored name, the next start uses English unless the notifier itself requests
            // a language.
            serviceProvider.Persistency.Remove(LanguagePersistencyKey);
        }
        else
        {
            Switch(language.Value);
            serviceProvider.Persistency.SetString(LanguagePersistencyKey, language.Value.ToString(), flush: false);
        }

        serviceProvider.Persistency.PersistData();
    }
}
