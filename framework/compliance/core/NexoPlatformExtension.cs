using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

public static class NexoPlatformExtension
{
    /// <summary>Finds the localization for a language of the device. If there is none, returns false and English.</summary>
    public static bool TryGetLocalizationName(this string language, out LocalizationNames name)
    {
        var known = LocalizationConfig.All.FirstOrDefault(info => info.InString == language);
        name = known?.Name ?? LocalizationNames.EN;
        return known != null;
    }
}
