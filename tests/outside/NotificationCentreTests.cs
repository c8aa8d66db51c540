using Nexo;
using Outside.Notifications;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests when the desktop version shows notifications.</summary>
public sealed class NotificationCentreTests : IDisposable
{
    private const string Channel = "farm";
    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-").FullName;
    private readonly List<string> _received = [];
    private HeadlessHost _host;

    public NotificationCentreTests() => _host = StartHost(new DateTimeOffset(2026, 3, 2, 9, 0, 0, TimeSpan.Zero));

    private static DesktopNotificationCentre Centre => (DesktopNotificationCentre)PlatformServices.Notifications;

    public void Dispose()
    {
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void ANotificationAppearsWhileTheGameIsPausedAndOpensIt()
    {
        Schedule("harvest", TimeSpan.FromMinutes(5));
        Schedule("orders", TimeSpan.FromHours(3));
        GameLoop.Pause();
        _host.Now += TimeSpan.FromMinutes(6);
        Assert.Equal("harvest", Assert.Single(_host.Notifications).Text);
        Assert.Equal(["orders"], Centre.Scheduled.Select(static notification => notification.Text));
        Assert.Empty(_received);

        _host.Notifications[0].OnClicked();
        GameLoop.Resume();
        _host.RunFrames();
        Assert.Equal("harvest", Centre.LastOpened!.Text);
        Assert.Equal(["harvest"], _received);
    }

    [Fact]
    public void NotificationsDueWhileTheProgramWasClosedCountAsShown()
    {
        Schedule("early", TimeSpan.FromHours(1));
        Schedule("late", TimeSpan.FromDays(3));
        _host.Dispose();
        _host = StartHost(_host.Now.AddDays(1));
        Assert.Equal("early", Assert.Single(Centre.Shown).Text);
        Assert.Equal("late", Assert.Single(Centre.Scheduled).Text);

        GameLoop.Pause();
        _host.Now = _host.Now.AddDays(2.5);
        Assert.Equal("late", Assert.Single(_host.Notifications).Text);
    }

    [Fact]
    public void NotificationsDueDuringSleepAreShownAfterwards()
    {
        Schedule("harvest", TimeSpan.FromHours(3));
        GameLoop.Pause();
        GameLoop.SkipTime(TimeSpan.FromHours(4));
        _host.Now += TimeSpan.FromMinutes(1);
        Assert.Equal("harvest", Assert.Single(_host.Notifications).Text);
    }

    [Theory]
    [InlineData(PermissionResult.Denied)]
    [InlineData(PermissionResult.DeniedPermanently)]
    public void NoNotificationIsShownWithoutPermission(PermissionResult result)
    {
        Preferences.DeleteAll();
        Permissions.SimulatedResult = result;
        var request = Centre.RequestPermission();
        Assert.Equal(PermissionStatus.Pending, request.Status);
        _host.RunFrames();
        Assert.Equal(PermissionStatus.Denied, request.Status);
        Assert.Equal(PermissionStatus.Denied, Centre.RequestPermission().Status);
        Schedule("harvest", TimeSpan.FromMinutes(5));
        _host.PauseFor(TimeSpan.FromHours(1));
        Assert.Empty(_host.Notifications);
    }

    [Fact]
    public void ADamagedFileLosesOnlyItsNotifications()
    {
        Schedule("lost", TimeSpan.FromHours(1));
        _host.Dispose();
        var file = Assert.Single(Directory.GetFiles(_folder, "reminders*"));
        File.WriteAllText(file, File.ReadAllText(file)[..^9]);
        _host = StartHost(_host.Now);
        Assert.Empty(Centre.Scheduled);
        Assert.Equal(1, Schedule("a", TimeSpan.FromHours(1)));
        Assert.Equal(2, Schedule("b", TimeSpan.FromHours(1)));
    }

    /// <summary>Schedules a notification and returns its ID.</summary>
    private static int Schedule(string text, TimeSpan delay) => Centre.Send(new Notification("Farm", text, Clock.UtcNow + delay), Channel);

    private HeadlessHost StartHost(DateTimeOffset now)
    {
        var host = new HeadlessHost(dataFolder: _folder) { Now = now };
        Centre.Initialize(NotificationPresentation.Alert, new NotificationChannel(Channel, "Farm", ""));
        Centre.Received += notification => _received.Add(notification.Text);
        Centre.RequestPermission();
        host.RunFrames();
        return host;
    }
}
