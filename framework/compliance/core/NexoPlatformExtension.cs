using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

public static class NexoPlatformExtension
{
    /// <summary>Finds the localization for a device language. If there is none, returns false and English.</summary>
    public static bool TryGetLocalizationName(this string language, out LocalizationNames name)
    {
        var localization = LocalizationConfig.All.FirstOrDefault(info => info.InString == language);
        name = localization?.Name ?? LocalizationNames.EN;
        return localization != null;
    }
}
