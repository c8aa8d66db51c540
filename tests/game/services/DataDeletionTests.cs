using System.Text.Json.Nodes;
using Backend;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests that deleting the player's data leaves nothing behind, even if the deletion is interrupted.</summary>
public sealed class DataDeletionTests : IDisposable
{
    private readonly HeadlessGame _game = new();
    private readonly string _userId = GameServices.GetUserService().GetUserId();

    private string Folder => _game.Host.DataFolder;

    /// <summary>The file that requests the deletion of the data at the next start.</summary>
    private string DeletionRequest => Path.Combine(Folder, "erase pending");

    public void Dispose() => _game.Dispose();

    [Fact]
    public void DeletingTheDataRemovesTheUserIdFromTheDevice()
    {
        CreateTraces();
        _game.ShowMenu(MenuType.Settings);
        WaitAndTap("Privacy settings");
        WaitAndTap("DELETE MY DATA");
        WaitAndTap("YES");
        WaitAndTap("YES");
        _game.WaitForText("We are sorry to see you go");

        // Neither later errors nor the data for other companies may be written to disk.
        EngineConsole.LogException(new InvalidOperationException($"The hens miss {_userId}."));
        Outside.PlatformServices.Attribution.SetCustomerUserId(_userId);
        AssertNoTraces();
        WaitAndTap("OK");
        _game.RunUntil(() => _game.Host.HasQuit);
        AssertNextStartIsNew();
    }

    /// <summary>The program was killed after the first step of the deletion.</summary>
    [Fact]
    public void TheNextStartFinishesAnInterruptedDeletion()
    {
        CreateTraces();
        DataDeletion.Start();
        Assert.NotEmpty(FindTraces());
        AssertNextStartIsNew();
    }

    /// <summary>Unsent events are stored encrypted on the device, so a search for the player's ID does not find them.</summary>
    [Fact]
    public void UnsentEventsAreNotSentAfterTheDeletion()
    {
        _game.Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "events.vrelworks.example" });
        GameServices.GetAnalytics().TrackEvent("moo");
        DataDeletion.Start();
        _game.Backend.Faults.Clear();
        _game.Restart();
        _game.Host.Run(20);
        _game.WaitForPendingRequests();
        var eventNames = _game.Backend.Records<JsonObject>("game-events").All().Select(static record => $"{record["d"]!["ev"]}").ToArray();
        Assert.NotEmpty(eventNames);
        Assert.DoesNotContain("moo", eventNames);
    }

    /// <summary>
    /// Another program, such as a backup, has one of the player's files open. Only Windows refuses to delete such a file, so the test uses
    /// a mounted folder on other systems.
    /// </summary>
    [Fact]
    public void TheGameDoesNotStartWhileAnotherProgramLocksDeletedFiles()
    {
        var lockedPath = Path.Combine(Folder, "VCache");
        DataDeletion.Start();
        _game.Host.Dispose();
        Directory.Delete(lockedPath, recursive: true);
        using (OperatingSystem.IsWindows() ? File.Create(lockedPath) : (IDisposable)new SmallDisk(lockedPath))
        {
            Assert.Equal(lockedPath, Assert.Throws<FileInUseException>(() => new HeadlessHost(StartWithoutWaiting, Folder)).Path);
            Assert.Equal([], FindTraces());
            Assert.True(File.Exists(DeletionRequest));
        }

        _game.Restart();
        AssertNoTraces();
        Assert.False(File.Exists(DeletionRequest));
    }

    /// <summary>
    /// At the first start after a deletion was requested, the preferences cannot be deleted, for example because the file belongs to
    /// another user. The test simulates such a file with a folder of the same name.
    /// </summary>
    [Fact]
    public void ThePlayerIsNewEvenIfThePreferencesAreDeletedLater()
    {
        var preferences = Path.Combine(Folder, "preferences");
        var movedPreferences = Path.Combine(Folder, "kept");
        _game.Host.Dispose();
        File.WriteAllText(DeletionRequest, "");
        File.Move(preferences, movedPreferences);
        Directory.CreateDirectory(preferences);
        Assert.Equal(preferences, Assert.Throws<FileInUseException>(() => new HeadlessHost(StartWithoutWaiting, Folder)).Path);

        Directory.Delete(preferences);
        File.Move(movedPreferences, preferences);
        _game.Restart();
        AssertNoTraces();
        Assert.NotEqual(_userId, GameServices.GetUserService().GetUserId());
    }

    private static void StartWithoutWaiting()
    {
        LockedFile.Wait = static _ => { };
        FirstScene.Build();
    }

    private void AssertNextStartIsNew()
    {
        _game.Player.softCurrency = 1234;
        _game.Restart();
        AssertNoTraces();
        Assert.False(File.Exists(DeletionRequest));
        Assert.NotEqual(_userId, GameServices.GetUserService().GetUserId());
        Assert.NotEqual(1234, _game.Player.softCurrency);
    }

    private void AssertNoTraces() => Assert.Equal([], FindTraces());

    private IEnumerable<string> FindTraces() => Directory.GetFiles(Folder, "*", SearchOption.AllDirectories)
        .Where(file => ReadIfExists(file).Contains(_userId, StringComparison.Ordinal));

    /// <summary>Returns the text of a file, or an empty string if the file has been deleted, like the journal of a database.</summary>
    private static string ReadIfExists(string file)
    {
        try
        {
            // An empty file may be locked by the running game.
            return new FileInfo(file).Length == 0 ? "" : AtomicFile.ReadText(file);
        }
        catch (FileNotFoundException)
        {
            return "";
        }
    }

    /// <summary>Creates the files with the player's ID that accumulate over time, in addition to those that each run writes.</summary>
    private void CreateTraces()
    {
        string[] files =
        [
            "logs/run-1.log", "world.db.broken", "world.db.new", "persist", "persign", "card-purchases.bin", "reminders.json",
            "files/notes.txt", "trackCallsNormal/trackCalls/TrackCalls9.txt",
        ];
        foreach (var file in files.Select(file => new FileInfo(Path.Combine(Folder, file))))
        {
            file.Directory!.Create();
            File.WriteAllText(file.FullName, $"The hens of {_userId}.");
        }

        EngineConsole.LogException(new InvalidOperationException($"The cows miss {_userId}."));
    }

    private void WaitAndTap(string caption)
    {
        _game.WaitForText(caption);
        _game.Host.Run(0.5);
        _game.Host.Tap(Scene.FindAll<Label>().Last(label => label.Text == caption && label.Object.ActiveInHierarchy).Object);
        _game.Host.Run(0.3);
    }
}
