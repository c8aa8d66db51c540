using Nexo;
using Outside;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Orchado;

/// <summary>Opens the game's store page and its support e-mail. The addresses are in the data file "links".</summary>
internal static class OutsideLinks
{
    private static Addresses Known => Resources.Data<Addresses>("Data/links") ?? new Addresses();

    /// <summary>Opens the page where players rate the game. Does nothing on platforms without such a page.</summary>
    /// <returns>False if the page could not be opened.</returns>
    public static bool OpenStorePage() => Device.Platform switch
    {
        DevicePlatform.IPhone => PlatformServices.Browser.Open(Known.iPhoneStorePage),
        DevicePlatform.Android => PlatformServices.Browser.Open(Known.androidStorePage + Application.PackageId),
        _ => true,
    };

    /// <summary>Opens an e-mail to the support team that contains the player's ID, device and version.</summary>
    /// <returns>The e-mail address of the support team.</returns>
    public static string WriteToSupport()
    {
        var body = $"""


            User ID: {GameServices.GetUserService().GetUserId()}
            Device: {Device.Model}({Device.SystemText})
            Version: {ApplicationInfo.Version}({ApplicationInfo.BuildNumber})
            """;
        var subject = SettingsMenu.BetterEscapeURL("Pellbury! Support");
        Application.OpenLink($"mailto:{Known.support}?subject={subject}&body={SettingsMenu.BetterEscapeURL(body)}");
        return Known.support;
    }

    private sealed class Addresses
    {
        public string support = "";
        public string iPhoneStorePage = "";

        /// <summary>The URL to which the package name is appended.</summary>
        public string androidStorePage = "";
    }
}
