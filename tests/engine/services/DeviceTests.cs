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
        Device.Culture = CultureInfo.GetCultureInfo(culture);

        Assert.Equal((language, country, name), (Device.Language, Device.Country, Device.LanguageName));
    }

    [Fact]
    public void TheDeviceLanguageDoesNotDependOnTheCultureOfTheProgram()
    {
        ProcessState.Reset();
        var originalLanguage = Device.Language;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("tr-TR");
        ProcessState.Reset();

        Assert.Equal(originalLanguage, Device.Language);
    }

    [Fact]
    public void SharingAnImageNeverReplacesAFile()
    {
        string?[] saved =
        [
            ShareSheet.Share("farm.png", [1]),
            ShareSheet.Share("farm.png", [2]),
            ShareSheet.Share("../farm.png", [3]),
        ];

        Assert.Equal([1, 2, 3], saved.SelectMany(static path => File.ReadAllBytes(path!)));
        Assert.All(saved, path => Assert.Equal(_host.PicturesFolder, Path.GetDirectoryName(path)));
        Assert.Equal(saved, _host.ShownFiles);
    }

    [Theory]
    [InlineData(PermissionResult.Granted, "yes", true)]
    [InlineData(PermissionResult.Denied, "no", false)]
    [InlineData(PermissionResult.DeniedPermanently, "never", false)]
    public void APermissionRequestIsAnsweredInALaterFrame(PermissionResult result, string expectedCallback, bool isGranted)
    {
        var callbacks = new List<string>();
        Permissions.SimulatedResult = result;
        Permissions.Request(
            Permissions.PostNotifications,
            _ => callbacks.Add("no"),
            _ => callbacks.Add("never"),
            _ => callbacks.Add("yes"));
        Assert.Empty(callbacks);

        _host.RunFrames();
        Assert.Equal([expectedCallback], callbacks);
        Assert.Equal(isGranted, Permissions.IsGranted(Permissions.PostNotifications));
    }

    [Fact]
    public void TheDebugConsoleOffersTheMembersOfAPage()
    {
        var page = new Page();
        var changed = new List<string>();
        DebugConsole.Add(page);
        DebugConsole.ValueChanged += changed.Add;

        Assert.Equal(["Gold", "Grow", "Last"], DebugConsole.Options.Select(static option => option.Name));
        Assert.Equal(["Purse", "Page", "Page"], DebugConsole.Options.Select(static option => option.Category));
        DebugConsole.Options[0].Value = 7;
        DebugConsole.Options[1].Run();
        Assert.Equal(8, page.Gold);
        Assert.Equal(["Gold", "Gold"], changed);
    }

    private sealed class Page : INotifyPropertyChanged
    {
        public event PropertyChangedEventHandler? PropertyChanged;

        [Category("Purse")]
        public int Gold
        {
            get;
            set
            {
                field = value;
                PropertyChanged?.Invoke(this, new PropertyChangedEventArgs(nameof(Gold)));
            }
        }

        [SortPriority(9)]
        public void Last() => throw new InvalidOperationException();

        public void Grow() => Gold++;
    }
}
