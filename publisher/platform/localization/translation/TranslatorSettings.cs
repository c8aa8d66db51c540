namespace Quenza.Content.QLocalization;

/// <summary>Specifies where a translator loads its strings from, and which locales it uses.</summary>
public class TranslatorSettings
{
    private TranslatorSettings(Builder builder)
    {
        FindResource = builder.FindResource;
        CreateLocalizer = builder.CreateLocalizer;
        LocaleSelector = builder.LocaleSelector;
        GetLocaleFiles = builder.GetLocaleFiles;
    }

    /// <summary>Opens a resource by its path.</summary>
    public Func<string, StreamResult>? FindResource { get; }

    /// <summary>
    /// Creates an empty localizer for a locale. The translator then loads the strings of a package file into this localizer.
    /// </summary>
    public Func<Locale, ILocalizer> CreateLocalizer { get; }

    public ILocaleSelector LocaleSelector { get; }

    /// <summary>
    /// Returns the paths of the package files for a locale code. If this property is null, the paths are read from the manifest.
    /// </summary>
    public Func<string, IEnumerable<string>>? GetLocaleFiles { get; }

    public class Builder
    {
        /// <summary>
        /// Creates settings for a translator that loads localization packages in the format of <see cref="StringBinarySerializer"/> into
        /// memory.
        /// </summary>
        public Builder(
            LocalizationSettings localizationSettings,
            ILocaleSelector localeSelector,
            Func<string, StreamResult>? findResource = null,
            Func<string, IEnumerable<string>>? getLocaleFiles = null)
            : this(
                locale => new FastLocalizer(new InMemoryStringLookup(new StringBinarySerializer()), locale, localizationSettings),
                localeSelector,
                findResource,
                getLocaleFiles)
        {
        }

        public Builder(
            Func<Locale, ILocalizer> createLocalizer,
            ILocaleSelector localeSelector,
            Func<string, StreamResult>? findResource = null,
            Func<string, IEnumerable<string>>? getLocaleFiles = null)
        {
            FindResource = findResource;
            CreateLocalizer = createLocalizer;
            LocaleSelector = localeSelector;
            GetLocaleFiles = getLocaleFiles;
        }

        public Builder(
            Func<string, StreamResult>? findResource,
            Func<Locale, ILocalizer> createLocalizer,
            ILocaleSelector localeSelector,
            Func<string, IEnumerable<string>>? getLocaleFiles = null)
            : this(createLocalizer, localeSelector, findResource, getLocaleFiles)
        {
        }

        public Builder(TranslatorSettings settings)
            : this(settings.CreateLocalizer, settings.LocaleSelector, settings.FindResource, settings.GetLocaleFiles)
        {
        }

        public Func<string, StreamResult>? FindResource { get; set; }

        public Func<Locale, ILocalizer> CreateLocalizer { get; set; }

        public ILocaleSelector LocaleSelector { get; set; }

        public Func<string, IEnumerable<string>>? GetLocaleFiles { get; set; }

        public TranslatorSettings Build() => new(this);
    }
}
