namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The languages of the compliance texts. Stored by name.</summary>
public enum LocalizationNames
{
    EN = 0,
    DE = 1,
    ES = 2,
    FR = 3,
    IT = 4,
    CH = 5,
    JP = 6,
    KR = 7,
    RU = 8,
    CH_TW = 9,
}

public static class LocalizationNamesExtension
{
    /// <summary>Returns the English name of the language.</summary>
    public static string AsString(this LocalizationNames name) => LocalizationConfig.Get(name).InString;
}
