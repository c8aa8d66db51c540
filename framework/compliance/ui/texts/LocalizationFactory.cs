/*
 * Creates the provider of a language from its entry in LocalizationConfig, and reports a failure
 * to load as InvalidOperationException.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public static class LocalizationFactory
{
    /// <exception cref="InvalidOperationException">The texts of this language cannot be loaded.</exception>
    public static ILocalizationProvider CreateProvider(LocalizationNames name)
    {
        // Stays outside the try block, so the MissingMemberException for an unlisted name is not
        // wrapped, and AsString below can rely on the entry.
        var info = LocalizationConfig.Get(name);
        try
        {
            return info.ProviderInstanceCreator();
        }
        catch (Exception e)
        {
            throw new InvalidOperationException(
                "'" + name.AsString() + "' Localization CANNOT create an instance using provider instance creator. Please contact with Infra team.",
                e);
        }
    }
}
