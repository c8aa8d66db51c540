using Nexo;
using Outside;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Orchado;

/// <summary>
/// Opens the game's page in the app store, and starts new e-mails to the support team. The URLs and the e-mail address are in the data file
/// "links".
/// </summary>
internal static class ExternalLinks
{
    private static LinkData Links => Resources.ReadData<LinkData>("Data/links") ?? new LinkData();

    /// <summary>
    /// Opens the page where players rate the game, if the platform has one. Returns false if the page could not be opened.
    /// </summary>
    public static bool OpenStorePage() => Device.Platform switch
    {
        DevicePlatform.IPhone => PlatformServices.Browser.Open(Links.iPhoneStorePage),
        DevicePlatform.Android => PlatformServices.Browser.Open(Links.androidStorePage + Application.PackageId),
        _ => true,
    };

    /// <summary>
    /// Opens a new e-mail to the support team, with the player's ID, their device and the version of the game. Returns the team's e-mail
    /// address.
    /// </summary>
    public static string OpenSupportEmail()
    {
        var body = $"""


            User ID: {GameServices.GetUserService().GetUserId()}
            Device: {Device.Model}({Device.OperatingSystemDescription})
            Version: {ApplicationInfo.Version}({ApplicationInfo.BuildNumber})
            """;
        var subject = SettingsMenu.BetterEscapeURL("Pellbury! Support");
        Application.OpenLink($"mailto:{Links.support}?subject={subject}&body={SettingsMenu.BetterEscapeURL(body)}");
        return Links.support;
    }

    private sealed class LinkData
    {
        public string support = "";
        public string iPhoneStorePage = "";

        /// <summary>The URL of the game's page in the Android store, without the package name at the end.</summary>
        public string androidStorePage = "";
    }
}
