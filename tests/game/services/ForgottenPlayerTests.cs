using System.Text.Json.Nodes;
using Backend;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Nexo.Tests;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the deletion of the player's data.</summary>
public sealed class ForgottenPlayerTests : IDisposable
{
    private readonly PlayedGame _game = new();
    private readonly string _player = GameServices.GetUserService().GetUserId();

    private string Folder => _game.Host.DataFolder;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void NothingOnTheDeviceTellsOfHimAndWhoPlaysNextIsNew()
    {
        LeaveTraces();
        _game.Open(MenuType.Settings);
        Answer("Privacy settings");
        Answer("DELETE MY DATA");
        Answer("YES");
        Answer("YES");
        _game.See("We are sorry to see you go");

        // Neither later errors nor the data for other companies may be written to the disk.
        EngineConsole.LogException(new InvalidOperationException($"The hens miss {_player}."));
        Outside.PlatformServices.Attribution.SetCustomerUserId(_player);
        AssertForgotten();
        Answer("OK");
        _game.RunUntil(() => _game.Host.HasQuit);
        AssertNew();
    }

    /// <summary>The program was killed after the first step of the deletion.</summary>
    [Fact]
    public void TheNextStartEndsWhatAKilledProgramHasBegun()
    {
        LeaveTraces();
        DataDeletion.Start();
        Assert.NotEmpty(Traces());
        AssertNew();
    }

    /// <summary>Unsent events are stored encrypted on the device, so a search for the player's ID does not find them.</summary>
    [Fact]
    public void WhatHeDidLastIsToldToNobodyByTheNextStart()
    {
        _game.World.Faults.Add(new Fault(FaultKind.Lost) { Address = "events.vrelworks.example" });
        GameServices.GetAnalytics().TrackEvent("moo");
        DataDeletion.Start();
        _game.World.Faults.Clear();
        _game.Restart();
        _game.Host.Run(20);
        _game.AwaitAnswers();
        var told = _game.World.Records<JsonObject>("game-events").All().Select(static told => $"{told["d"]!["ev"]}").ToArray();
        Assert.NotEmpty(told);
        Assert.DoesNotContain("moo", told);
    }

    /// <summary>
    /// Another program, such as a backup, has one of the player's files open. Only Windows refuses to delete it, so a mounted folder is used elsewhere.
    /// </summary>
    [Fact]
    public void NoFarmBeginsBesideWhatAnotherProgramKeepsOfHim()
    {
        var kept = Path.Combine(Folder, "VCache");
        DataDeletion.Start();
        _game.Host.Dispose();
        Directory.Delete(kept, recursive: true);
        using (OperatingSystem.IsWindows() ? File.Create(kept) : (IDisposable)new SmallDisk(kept))
        {
            Assert.Equal(kept, Assert.Throws<FileInUseException>(() => new HeadlessHost(BeginImpatiently, Folder)).Path);
            Assert.Equal([], Traces());
            Assert.True(File.Exists(Path.Combine(Folder, "erase pending")));
        }

        _game.Restart();
        AssertForgotten();
        Assert.False(File.Exists(Path.Combine(Folder, "erase pending")));
    }

    /// <summary>The file may belong to another user, for example. The test simulates this with a folder of the same name.</summary>
    [Fact]
    public void NobodyComesBackWhosePreferencesCouldNotBeErasedAtOnce()
    {
        var (preferences, kept) = (Path.Combine(Folder, "preferences"), Path.Combine(Folder, "kept"));
        _game.Host.Dispose();
        File.WriteAllText(Path.Combine(Folder, "erase pending"), "");
        File.Move(preferences, kept);
        Directory.CreateDirectory(preferences);
        Assert.Equal(preferences, Assert.Throws<FileInUseException>(() => new HeadlessHost(BeginImpatiently, Folder)).Path);

        Directory.Delete(preferences);
        File.Move(kept, preferences);
        _game.Restart();
        AssertForgotten();
        Assert.NotEqual(_player, GameServices.GetUserService().GetUserId());
    }

    private static void BeginImpatiently()
    {
        LockedFile.Wait = static _ => { };
        FirstScene.Build();
    }

    private void AssertNew()
    {
        _game.Player.softCurrency = 1234;
        _game.Restart();
        AssertForgotten();
        Assert.False(File.Exists(Path.Combine(Folder, "erase pending")));
        Assert.NotEqual(_player, GameServices.GetUserService().GetUserId());
        Assert.NotEqual(1234, _game.Player.softCurrency);
    }

    private void AssertForgotten() => Assert.Equal([], Traces());

    private IEnumerable<string> Traces() => Directory.GetFiles(Folder, "*", SearchOption.AllDirectories)
        .Where(file => Read(file).Contains(_player, StringComparison.Ordinal));

    /// <summary>Returns the text of a file, or an empty string if the file was deleted meanwhile, like the journal of a database.</summary>
    private static string Read(string file)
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
    private void LeaveTraces()
    {
        string[] files =
        [
            "logs/run-1.log", "world.db.broken", "persist", "persign", "card-purchases.bin", "reminders.json", "files/notes.txt",
            "trackCallsNormal/trackCalls/TrackCalls9.txt",
        ];
        foreach (var file in files.Select(file => new FileInfo(Path.Combine(Folder, file))))
        {
            file.Directory!.Create();
            File.WriteAllText(file.FullName, $"The hens of {_player}.");
        }

        EngineConsole.LogException(new InvalidOperationException($"The cows miss {_player}."));
    }

    private void Answer(string caption)
    {
        _game.See(caption);
        _game.Host.Run(0.5);
        _game.Host.Tap(Scene.FindAll<Label>().Last(label => label.Text == caption && label.Object.ActiveInHierarchy).Object);
        _game.Host.Run(0.3);
    }
}
