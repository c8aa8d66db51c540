using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>The environment of the backends that the program uses.</summary>
public enum Environment
{
    Unknown = 0,
    Development = 1,
    Test = 2,
    Staging = 3,
    Production = 4,
}

/// <summary>The run mode of the program, which is always <see cref="Production"/>.</summary>
public enum Mode
{
    Debug = 0,
    Production = 1,
    ProductionDebug = 2,
}

/// <summary>The platform for which the application was built.</summary>
public enum Platform
{
    Unknown = 0,
    NexoEditor = 1,
    Ios = 2,
    Android = 3,
    Amazon = 4,
    StandaloneAndroid = 5,
}

/// <summary>The languages that the studio's games support.</summary>
public enum Language
{
    None = 0,
    DE = 1,
    EN = 2,
    ES = 3,
    FR = 4,
    IT = 5,
    PT_BR = 6,
    RU = 7,
    TR = 8,
}

public static class PlatformExtensions
{
    /// <summary>Returns the platform's name as the backends expect it.</summary>
    [SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The backends use lower case.")]
    public static string ToRestString(this Platform platform) =>
        platform == Platform.StandaloneAndroid ? "standaloneapk" : platform.ToString().ToLowerInvariant();
}

public static class LanguageExtensions
{
    public static string GetName(this Language lang) => lang switch
    {
        Language.DE => "Deutsch",
        Language.ES => "Español",
        Language.FR => "Français",
        Language.IT => "Italiano",
        Language.PT_BR => "Português",
        Language.RU => "Русский",
        Language.TR => "Türkçe",
        _ => "English",
    };

    /// <summary>Converts the engine's name for a system language, such as "German". Unsupported languages become English.</summary>
    public static Language ToLanguage(string systemLanguage) => systemLanguage switch
    {
        "German" => Language.DE,
        "Spanish" => Language.ES,
        "French" => Language.FR,
        "Italian" => Language.IT,
        "Portuguese" => Language.PT_BR,
        "Russian" => Language.RU,
        "Turkish" => Language.TR,
        _ => Language.EN,
    };
}
