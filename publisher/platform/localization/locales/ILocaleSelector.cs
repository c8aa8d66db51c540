namespace Quenza.Content.QLocalization;

/// <summary>Manages the locales that the program supports, and the current locale.</summary>
public interface ILocaleSelector
{
    /// <summary>Raised whenever <see cref="ChangeLocale"/> selects a locale, even if it is the current one.</summary>
    event EventHandler<LocaleChangedEventArgs>? LocaleChanged;

    Locale DefaultLocale { get; }

    Locale CurrentLocale { get; }

    /// <summary>All registered locales, in the order of registration.</summary>
    IReadOnlyCollection<Locale> AllLocales { get; }

    /// <summary>
    /// Selects the registered locale that matches the code, and returns it. If there is none, returns the current locale.
    /// </summary>
    Locale ChangeLocale(string localeCode);

    /// <summary>Adds a locale. Replaces a registered locale with the same code.</summary>
    void RegisterLocale(Locale locale);

    /// <summary>
    /// Returns the registered locale with the given code. If there is none and the code has a region, such as "de_AT", returns the first
    /// locale with the same language. Otherwise, returns null.
    /// </summary>
    Locale? GetLocale(string localeCode);
}

public class LocaleChangedEventArgs(Locale prevLocale) : EventArgs
{
    public Locale PrevLocale { get; } = prevLocale;
}

/// <summary>Base class of locale selectors that can also replace one locale code with another.</summary>
public abstract class LocaleSelectorBase : ILocaleSelector
{
    public abstract event EventHandler<LocaleChangedEventArgs>? LocaleChanged;

    public abstract Locale DefaultLocale { get; }

    public abstract Locale CurrentLocale { get; }

    public abstract IReadOnlyCollection<Locale> AllLocales { get; }

    public abstract Locale ChangeLocale(string localeCode);

    public abstract void RegisterLocale(Locale locale);

    /// <summary>Selects <paramref name="overrideLocaleCode"/> whenever <paramref name="deviceLocaleCode"/> is requested.</summary>
    /// <param name="deviceLocaleCode">Must be in lower case and have at most two parts. Other codes never match.</param>
    public abstract void RegisterLocaleOverride(string deviceLocaleCode, string overrideLocaleCode);

    public abstract Locale? GetLocale(string localeCode);
}
