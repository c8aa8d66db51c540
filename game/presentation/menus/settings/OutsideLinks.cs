using Nexo;
using Outside;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Orchado;

/// <summary>The ways from the game to the shop's page and to its support. The addresses stand in the data file "links".</summary>
internal static class OutsideLinks
{
    private static Addresses Known => Resources.ReadData<Addresses>("Data/links") ?? new Addresses();

    /// <summary>Opens the page on which players rate the game, where there is one; false when it is not going to open.</summary>
    public static bool OpenStorePage() => Device.Platform switch
    {
        DevicePlatform.IPhone => PlatformServices.Browser.Open(Known.iPhoneStorePage),
        DevicePlatform.Android => PlatformServices.Browser.Open(Known.androidStorePage + Application.PackageId),
        _ => true,
    };

    /// <summary>Begins a mail to the support that tells it what it needs to know, and answers where the support is reached.</summary>
    public static string WriteToSupport()
    {
        var body = $"""


            User ID: {GameServices.GetUserService().GetUserId()}
            Device: {Device.Model}({Device.OperatingSystemDescription})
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

        /// <summary>Goes before the package's name.</summary>
        public string androidStorePage = "";
    }
}
