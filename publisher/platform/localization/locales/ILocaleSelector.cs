namespace Quenza.Content.QLocalization;

/// <summary>The languages that the program offers, and the one in use.</summary>
public interface ILocaleSelector
{
    /// <summary>Raised after every change of the language by <see cref="ChangeLocale"/>, also to the same one.</summary>
    event EventHandler<LocaleChangedEventArgs>? LocaleChanged;

    Locale DefaultLocale { get; }

    Locale CurrentLocale { get; }

    /// <summary>All registered languages, in the order of registration.</summary>
    IReadOnlyCollection<Locale> AllLocales { get; }

    /// <summary>Changes to the registered language that fits the code, and answers the language then in use.</summary>
    Locale ChangeLocale(string localeCode);

    /// <summary>Adds a language, in place of one with the same code.</summary>
    void RegisterLocale(Locale locale);

    /// <summary>The registered language of that code, else the first of the same language, or none.</summary>
    Locale? GetLocale(string localeCode);
}

public class LocaleChangedEventArgs(Locale prevLocale) : EventArgs
{
    public Locale PrevLocale { get; } = prevLocale;
}

/// <summary>A selector that can also let one code stand for another.</summary>
public abstract class LocaleSelectorBase : ILocaleSelector
{
    public abstract event EventHandler<LocaleChangedEventArgs>? LocaleChanged;

    public abstract Locale DefaultLocale { get; }

    public abstract Locale CurrentLocale { get; }

    public abstract IReadOnlyCollection<Locale> AllLocales { get; }

    public abstract Locale ChangeLocale(string localeCode);

    public abstract void RegisterLocale(Locale locale);

    /// <param name="deviceLocaleCode">In small letters, with no more than two parts; no other code is ever met.</param>
    public abstract void RegisterLocaleOverride(string deviceLocaleCode, string overrideLocaleCode);

    public abstract Locale? GetLocale(string localeCode);
}
