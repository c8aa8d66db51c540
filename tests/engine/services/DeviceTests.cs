/*
 * Checks the services that connect a game to its device: links, language, sharing, permissions and
 * the debug console. The headless host stands in for the system and records opened links and shown
 * files, so the tests compare these records with the returned values. Inputs such as the culture
 * or the permission result are set through static properties before the call. The nested Page
 * supplies the options for the console tests.
 */
using System.ComponentModel;
using System.Globalization;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class DeviceTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("https://example.com/a?b=c d", true)]
    [InlineData("http://example.com", true)]
    [InlineData("mailto:farm@example.com?subject=Hello", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("/usr/bin/true", false)]
    [InlineData("--help", false)]
    [InlineData("", false)]
    public void OpenLinkAcceptsOnlyWebPagesAndEmails(string link, bool opens)
    {
        // A rejected link must both return false and leave the record of the host empty.
        Assert.Equal(opens, Application.OpenLink(link));
        Assert.Equal(opens ? 1 : 0, _host.OpenedLinks.Count);
    }

    [Theory]
    [InlineData("de-DE", "de", "DE", "German")]
    [InlineData("pt-BR", "pt", "BR", "Portuguese")]
    [InlineData("eo", "eo", "", "Esperanto")]
    [InlineData("", "en", "US", "English")]
    public void TheDeviceReportsTheLanguageAndCountryOfItsCulture(string culture, string language, string country, string name)
    {
        // A culture without a region, such as eo, gives an empty country.
        Device.Culture = CultureInfo.GetCultureInfo(culture);

        Assert.Equal((language, country, name), (Device.Language, Device.Country, Device.LanguageName));
    }

    /// <summary>Windows has separate settings for its language and for the region.</summary>
    [Theory]
    [InlineData("en-US", "de-DE", "en-DE")]
    [InlineData("de-DE", "de-AT", "de-AT")]
    [InlineData("fr-FR", "de-CH", "fr-CH")]
    [InlineData("zh-CN", "zh-Hans-HK", "zh-Hans-HK")]
    public void TheLanguageAndTheRegionCanDiffer(string language, string region, string expectedCulture)
    {
        // The language comes from the first culture and the country from the second, so fr-FR and
        // de-CH give fr-CH. If both have the same language, the region's culture is expected
        // whole, which keeps the script in zh-Hans-HK.
        var culture = SystemCulture.Combine(CultureInfo.GetCultureInfo(language), CultureInfo.GetCultureInfo(region));
        Assert.Equal(expectedCulture, culture.Name);
    }

    /// <summary>In Hong Kong, players can choose either script.</summary>
    [Theory]
    [InlineData("zh-TW", true)]
    [InlineData("zh-HK", true)]
    [InlineData("zh-Hant", true)]
    [InlineData("zh-Hans-HK", false)]
    [InlineData("zh-CN", false)]
    public void ChineseUsesTheScriptOfTheDevice(string culture, bool isTraditional)
    {
        // A script in the name decides before the country does: zh-HK is traditional, but
        // zh-Hans-HK is not.
        Device.Culture = CultureInfo.GetCultureInfo(culture);
        Assert.Equal(isTraditional, Device.IsTraditionalChinese);
    }

    [Fact]
    public void TheDeviceLanguageDoesNotDependOnTheCultureOfTheProgram()
    {
        // Discards a language that was determined earlier, so that both values are determined
        // afresh, one before and one after the change of culture.
        StaticState.Reset();
        var originalLanguage = Device.Language;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("tr-TR");

        // After a reset, the device determines its language again.
        StaticState.Reset();

        Assert.Equal(originalLanguage, Device.Language);
    }

    /// <summary>Each image is saved as a new file in the pictures folder, and the player is shown this file.</summary>
    [Fact]
    public void SharingAnImageNeverReplacesAFile()
    {
        // The first two names are equal, and the third tries to leave the folder. The distinct
        // contents reveal a replaced file: if the second image overwrote the first, the bytes
        // would be 2, 2, 3.
        string?[] savedPaths =
        [
            ShareSheet.Share("farm.png", [1]),
            ShareSheet.Share("farm.png", [2]),
            ShareSheet.Share("../farm.png", [3]),
        ];

        Assert.Equal([1, 2, 3], savedPaths.SelectMany(static path => File.ReadAllBytes(path!)));
        Assert.All(savedPaths, path => Assert.Equal(_host.PicturesFolder, Path.GetDirectoryName(path)));
        Assert.Equal(savedPaths, _host.ShownFiles);
    }

    [Theory]
    [InlineData(PermissionResult.Granted, "granted", true)]
    [InlineData(PermissionResult.Denied, "denied", false)]
    [InlineData(PermissionResult.DeniedPermanently, "denied permanently", false)]
    public void TheResultOfAPermissionRequestIsReportedInALaterFrame(PermissionResult result, string expectedCallback, bool isGranted)
    {
        var callbacks = new List<string>();
        Permissions.SimulatedResult = result;
        Permissions.Request(
            Permissions.PostNotifications,
            onDenied: _ => callbacks.Add("denied"),
            onDeniedPermanently: _ => callbacks.Add("denied permanently"),
            onGranted: _ => callbacks.Add("granted"));
        // No callback may run within the request itself. Callers can rely on their code after the
        // request running first.
        Assert.Empty(callbacks);

        _host.RunFrames();
        Assert.Equal([expectedCallback], callbacks);
        Assert.Equal(isGranted, Permissions.IsGranted(Permissions.PostNotifications));
    }

    [Fact]
    public void TheDebugConsoleShowsTheMembersOfAPageWithTheirCategories()
    {
        // Last is declared before Grow but listed after it, because its priority of 9 puts it
        // behind members without one.
        var page = new Page();
        DebugConsole.Add(page);
        Assert.Equal(["Gold", "Grow", "Last"], DebugConsole.Options.Select(static option => option.Name));

        // By default, the category is the name of the page.
        Assert.Equal(["Purse", "Page", "Page"], DebugConsole.Options.Select(static option => option.Category));
    }

    [Fact]
    public void TheDebugConsoleSetsPropertiesAndRunsMethodsOfAPage()
    {
        var page = new Page();
        var changedOptions = new List<string>();
        DebugConsole.Add(page);
        DebugConsole.ValueChanged += changedOptions.Add;

        // The options are found by their position, so these indexes depend on the order that the
        // test above checks.
        var gold = DebugConsole.Options[0];
        var grow = DebugConsole.Options[1];
        // Setting 7 and growing to 8 both go through the setter of the page, which raises
        // PropertyChanged. Two entries are expected, so the console must not report its own change
        // a second time.
        gold.Value = 7;
        grow.Run();

        // Growing adds one piece of gold.
        Assert.Equal(8, page.Gold);
        Assert.Equal(["Gold", "Gold"], changedOptions);
    }

    private sealed class Page : INotifyPropertyChanged
    {
        public event PropertyChangedEventHandler? PropertyChanged;

        [Category("Purse")]
        public int Gold
        {
            get;
            // Raises the event after storing the value, so listeners read the new one. It is
            // raised even if the value stays the same.
            set
            {
                field = value;
                PropertyChanged?.Invoke(this, new PropertyChangedEventArgs(nameof(Gold)));
            }
        }

        /// <summary>
        /// Listing the options must not run this method, because it throws.
        /// </summary>
        [SortPriority(9)]
        public void Last() => throw new InvalidOperationException();

        public void Grow() => Gold++;
    }
}
