/*
 * Runs the desktop notification centre on a headless host whose clock the tests move by hand.
 * StartHost brings each host to the same state: centre initialized, event handler attached and
 * permission request answered. The tests then schedule notifications relative to Clock.UtcNow,
 * pause the game or restart the host, and compare what the host displayed with what the centre
 * lists. The data folder outlives a host, so a second StartHost finds the reminders that the first
 * one left.
 */
using Nexo;
using Outside.Notifications;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests when the desktop version shows notifications.</summary>
public sealed class NotificationCentreTests : IDisposable
{
    private const string Channel = "farm";
    /// <summary>
    /// Shared by all hosts of one test, which is what makes a restart find earlier files.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("orchado-").FullName;
    /// <summary>The texts of the notifications that the game has received.</summary>
    private readonly List<string> _receivedTexts = [];
    /// <summary>
    /// Tests that simulate a restart dispose this host before they replace it, and Dispose ends the
    /// last one.
    /// </summary>
    private HeadlessHost _host;

    /// <summary>
    /// The fixed date keeps the due times independent of the day of the test run.
    /// </summary>
    public NotificationCentreTests() => _host = StartHost(new DateTimeOffset(2026, 3, 2, 9, 0, 0, TimeSpan.Zero));

    /// <summary>
    /// Looked up at each use, so that after a restart the tests do not hold on to the centre of the
    /// disposed host.
    /// </summary>
    private static DesktopNotificationCentre Centre => (DesktopNotificationCentre)PlatformServices.Notifications;

    public void Dispose()
    {
        // The host ends before its data folder is deleted.
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void ANotificationAppearsWhileTheGameIsPausedAndOpensIt()
    {
        Schedule("harvest", TimeSpan.FromMinutes(5));
        Schedule("orders", TimeSpan.FromHours(3));
        GameLoop.Pause();
        // It is now 9:06, one minute after "harvest" was due and long before "orders" at 12:00.
        _host.Now += TimeSpan.FromMinutes(6);
        Assert.Equal("harvest", Assert.Single(_host.Notifications).Text);
        Assert.Equal(["orders"], Centre.Scheduled.Select(static notification => notification.Text));
        Assert.Empty(_receivedTexts);

        // The desktop opens the game when the player clicks on the notification.
        _host.Notifications[0].OnClicked();
        GameLoop.Resume();
        _host.RunFrames();
        Assert.Equal("harvest", Centre.LastOpened!.Text);
        Assert.Equal(["harvest"], _receivedTexts);
    }

    [Fact]
    public void NotificationsDueWhileTheProgramWasClosedCountAsShown()
    {
        Schedule("due in an hour", TimeSpan.FromHours(1));
        Schedule("due in three days", TimeSpan.FromDays(3));
        _host.Dispose();
        // The new start is on 3 March at 9:00, after the first due time (2 March, 10:00) but
        // before the second (5 March, 9:00).
        _host = StartHost(_host.Now.AddDays(1));
        Assert.Equal("due in an hour", Assert.Single(Centre.Shown).Text);
        Assert.Equal("due in three days", Assert.Single(Centre.Scheduled).Text);

        GameLoop.Pause();
        // This is 5 March, 21:00. The single notification also proves that the one missed earlier
        // was not displayed late.
        _host.Now = _host.Now.AddDays(2.5);
        Assert.Equal("due in three days", Assert.Single(_host.Notifications).Text);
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
    public void NoNotificationIsShownWithoutPermission(PermissionResult simulatedResult)
    {
        // Forget the permission that the player granted at the start.
        Preferences.DeleteAll();
        Permissions.SimulatedResult = simulatedResult;
        var request = Centre.RequestPermission();
        // The answer arrives only with the next frames, but the repeated request below is denied
        // at once.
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
        // Without its last nine characters the text breaks off, as after an interrupted write.
        var incompleteText = File.ReadAllText(file)[..^9];
        File.WriteAllText(file, incompleteText);
        _host = StartHost(_host.Now);
        Assert.Empty(Centre.Scheduled);

        // New notifications can be scheduled, with new IDs.
        Assert.Equal(1, Schedule("a", TimeSpan.FromHours(1)));
        Assert.Equal(2, Schedule("b", TimeSpan.FromHours(1)));
    }

    /// <summary>Schedules a notification and returns its ID.</summary>
    private static int Schedule(string text, TimeSpan delay) => Centre.Send(new Notification("Farm", text, Clock.UtcNow + delay), Channel);

    /// <summary>
    /// Starts the engine at the given time, with the files of earlier starts, and requests permission to show notifications.
    /// </summary>
    private HeadlessHost StartHost(DateTimeOffset now)
    {
        var host = new HeadlessHost(dataFolder: _folder) { Now = now };
        Centre.Initialize(NotificationPresentation.Alert, new NotificationChannel(Channel, "Farm", ""));
        Centre.Received += notification => _receivedTexts.Add(notification.Text);
        Centre.RequestPermission();
        host.RunFrames();
        return host;
    }
}
