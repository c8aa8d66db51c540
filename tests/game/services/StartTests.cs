using System.Numerics;
using MenuSystem;
using Nexo;
using Outside;
using Outside.Identifiers;
using Play;
using Quenza.Core.QLogger;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the start of the game, from the first frame to the farm.</summary>
public sealed class StartTests
{
    /// <summary>No menu or error interrupts the player in the first minute either.</summary>
    [Fact]
    public void AnExistingFarmOpensImmediately()
    {
        using var game = new HeadlessGame();
        game.Restart();
        Assert.InRange(Time.RealTime, 0, 0.3f);

        game.Host.Run(70);
        Assert.Equal(MenuType.InGame, game.ActiveMenu);
        Assert.Equal([], game.Errors);
    }

    [Fact]
    public void TheFirstFrameOfAFarmIsComplete()
    {
        using var game = new HeadlessGame();
        game.Player.softCurrency = 1234;
        game.Host.Dispose();
        using var host = new HeadlessHost(FirstScene.Build, game.Host.DataFolder);
        NewPlayer.AcceptTerms(host);
        for (var remainingFrames = 1000; !SavedGame.HasFarm && remainingFrames > 0; remainingFrames--)
        {
            host.RunFrames();
        }

        // The plants have their full size already, although new plants grow into view.
        var crops = Scene.FindAll<CropViewController>();
        Assert.NotEmpty(crops);
        Assert.All(crops, static crop => Assert.Equal(Vector3.One, crop.Object.LocalScale));
        Assert.NotEmpty(Scene.FindAll<InGameMenu>().Single().OrderScrollRect.GetCurrentListItems());
        Assert.Contains("1234", GetVisibleTexts());
    }

    /// <summary>The title image remains visible while the player reads the terms.</summary>
    [Fact]
    public void AWebPageBeforeTheFirstFarmLeavesTheTitleImageVisible()
    {
        using var host = new HeadlessHost(FirstScene.Build);
        Rendering.SetWindow(1280, 800);
        host.Run(1);
        PlatformServices.Browser.Open("https://www.quenza.example/");
        host.Run(1);

        // The page covers only the right half of the window.
        var panel = Scene.FindAll<UiTransform>().Single(static element => element.Object.Name == "sheet");
        Assert.True(panel.ToScreen(panel.Area).X > Screen.Width / 2);
    }

    /// <summary>The publisher's log reaches the console only if the first message is logged on the main thread.</summary>
    [Fact]
    public void ThePublishersLogReachesTheConsoleIfOtherThreadsPrepareTheStart()
    {
        using var game = new HeadlessGame(configure: static () => FirstScene.WarmUp().Wait());
        Log<StartTests>.Warn("The hens are awake.");
        game.Host.RunFrames();
        Assert.Contains(game.Log, static line => line.Contains("The hens are awake.", StringComparison.Ordinal));
        Assert.Equal([], game.Errors);
    }

    [Fact]
    public void AFarmIsRestoredAfterTheProgramWasClosed()
    {
        using var game = new HeadlessGame();
        var player = game.Player;
        player.softCurrency = 1234;
        game.Restart(TimeSpan.FromHours(1));
        Assert.NotSame(player, game.Player);
        Assert.Equal(1234, game.Player.softCurrency);
        Assert.Equal([], game.Errors);
    }

    /// <summary>The oldest version stored the orders separately and had far fewer features.</summary>
    [Fact]
    public void APlayerOfTheOldestVersionCanContinue()
    {
        using var game = new HeadlessGame();
        SavedGame.DisableSaving();
        GameServices.GetDB().SetString("player", """{"softCurrency": 1234, "xpLevel": 7}""", flush: true);
        game.Restart();
        Assert.Equal(1234, game.Player.softCurrency);
        Assert.Equal(7, game.Player.xpLevel);
        Assert.NotEmpty(game.Player.orders.activeOrders);
        Assert.Equal([], game.Errors);
    }

    [Fact]
    public void TheGameWaitsForASlowDeviceUntilATimeout()
    {
        using var host = StartOnUnresponsiveDevice();
        host.Run(1.5);
        Assert.DoesNotContain("Still connecting ...", GetVisibleTexts());

        host.Run(0.8);
        Assert.Contains("Still connecting ...", GetVisibleTexts());

        // After 2.5 seconds, the game stops waiting for the device, and the dialog with the terms opens.
        host.Run(0.9);
        Assert.True(VXApp.IsWaitingForPlayer);

        host.Run(20);
        Assert.DoesNotContain("Still connecting ...", GetVisibleTexts());
        NewPlayer.AcceptTerms(host);
        host.Run(1);
        Assert.True(SavedGame.HasFarm);
    }

    [Fact]
    public void AFailedStartCanBeRepeated()
    {
        using var host = StartOnUnresponsiveDevice();
        host.Run(1);
        var attempts = 0;
        VXApp.RunStartupStep("The well is dry.", () =>
        {
            attempts++;
            throw new InvalidOperationException();
        });
        host.RunFrames();
        Assert.Contains("The game could not start. The well is dry.", GetVisibleTexts());

        host.Tap(RetryButton);
        Assert.Equal(2, attempts);
        Assert.Contains("The game could not start. The well is dry.", GetVisibleTexts());
    }

    /// <summary>Files may be missing at first on a drive that wakes up slowly, or while another program locks them.</summary>
    /// <param name="path">The file or folder that is missing at first.</param>
    /// <param name="isListed">Whether the program has listed the folder before.</param>
    [Theory]
    [InlineData("texts/compliance", false)]
    [InlineData("data/secrets.json", false)]
    [InlineData("sound/music", true)]
    public void RetryingOpensTheFarmOnceAllFilesAreAvailable(string path, bool isListed)
    {
        using var assets = new CopiedAssets();
        using var host = new HeadlessHost(() =>
        {
            // The player has accepted the terms.
            Preferences.SetInt("data_policy_terms_of_services_status", 1);
            assets.Use();
            if (isListed)
            {
                _ = Resources.FindFiles(path).Count();
            }

            assets.Hide(path);
            FirstScene.Build();
        });
        host.Run(1);
        Assert.False(SavedGame.HasFarm);

        assets.Restore(path);
        host.Tap(RetryButton);
        host.Run(12);
        Assert.True(SavedGame.HasFarm);
    }

    /// <summary>Designers read which data is wrong, whether or not the game can start with it.</summary>
    [Theory]
    [InlineData("standard/crop", "\"purchaseCost\"", "\"purchaseCosts\"", false, "crop.json, line 10: unknown key 'purchaseCosts'")]
    [InlineData("standard/crop", "\"maxLevel\": 11", "\"maxLevel\": \"high\"", false, "'tomato.maxLevel' in line 4")]
    [InlineData("standard/crop", "\"yieldInterval\": [8", "\"yieldInterval\": [0", true, "yieldInterval of level 1 is 0, but must be")]
    [InlineData("tutorial", "\"step\": 1", "\"step\": \"first\"", false, "'[0].step' in line 5")]
    public void ADialogExplainsInvalidDataUntilItIsCorrected(
        string dataFile, string valid, string invalid, bool canStart, string expectedError)
    {
        var path = $"data/{dataFile}.json";
        using var assets = new CopiedAssets();
        using var firstHost = Start(dataFolder: null);
        Assert.DoesNotContain(GetVisibleTexts(), IsExplanation);

        assets.Edit(path, valid, invalid);
        for (var start = 0; start < 2; start++)
        {
            using var host = Start(firstHost.DataFolder);
            Assert.Equal(canStart, SavedGame.HasFarm);
            Assert.Single(GetVisibleTexts(), IsExplanation);
        }

        assets.Edit(path, invalid, valid);
        using var lastHost = Start(firstHost.DataFolder);
        Assert.True(SavedGame.HasFarm);
        Assert.DoesNotContain(GetVisibleTexts(), IsExplanation);

        bool IsExplanation(string text) => text.Contains(expectedError, StringComparison.Ordinal);

        HeadlessHost Start(string? dataFolder)
        {
            var host = new HeadlessHost(
                () =>
                {
                    Preferences.SetInt("data_policy_terms_of_services_status", 1);
                    assets.Use();
                    FirstScene.Build();
                },
                dataFolder);
            host.Run(12);
            return host;
        }
    }

    /// <summary>The cache folder contains only copies, so the game must work without it.</summary>
    [Fact]
    public void TheFarmOpensEvenIfNothingCanBeCached()
    {
        using var host = new HeadlessHost(static () =>
        {
            File.WriteAllText(CacheFolder, "A file where a folder should be.");
            FirstScene.Build();
        });
        NewPlayer.AcceptTerms(host);
        host.Run(12);
        Assert.True(SavedGame.HasFarm);
    }

    [Fact]
    public void DeletedDataIsNotRestored()
    {
        using var game = new HeadlessGame();
        game.Player.softCurrency = 1234;
        PlayerUtils.Save();
        GameServices.DeleteDataFromDevice();

        // Otherwise, the game would be saved regularly and at each pause.
        game.Host.Run(SaveManager.SAVE_THRESHOLD + 1);
        game.Host.PauseFor(TimeSpan.FromMinutes(1));
        game.Restart();
        Assert.Equal(ConfigFactory.Read<PlayerData>("Data/player").softCurrency, game.Player.softCurrency);
        Assert.Equal(1, GameServices.GetDB().GetInt("game_index", 0));
    }

    /// <summary>Each advertisement covers the game for some seconds, during which the bakery keeps baking.</summary>
    [Fact]
    public void ABakeryKeepsWorkingDuringSeveralShortPauses()
    {
        using var game = new HeadlessGame();
        var bakery = game.AddBuilding("bakery", game.CenterColumn, 0).building.data;
        bakery.isUnderConstruction = false;
        bakery.activeRecipe = game.Config.buildings["bakery"].recipes[0, 0];
        bakery.activeAmount = 5;
        for (var i = 0; i < 3; i++)
        {
            game.Host.PauseFor(TimeSpan.FromSeconds(7));
            game.Host.RunFrames();
        }

        // A loaf takes ten seconds, so two of the five are ready after 21 seconds.
        Assert.Equal(2, bakery.readyAmount);
        Assert.Equal(3, bakery.activeAmount);
    }

    [Fact]
    public void SecretsCanBeReplacedByEnvironmentVariables()
    {
        const string Variable = "ORCHADO_COMPLIANCE_HASH_SECRET";
        using var host = new HeadlessHost();
        Environment.SetEnvironmentVariable(Variable, "our own");
        try
        {
            new ContextInitializer().Initialize();
        }
        finally
        {
            Environment.SetEnvironmentVariable(Variable, null);
        }

        Assert.Equal("our own", Context.GetInstance().GetData("ComplianceService", "HashSecretCode"));

        // Other secrets still come from the file.
        Assert.Equal("5120347", Context.GetInstance().GetData("ctx/qh4", "QuenzaAppId"));
    }

    private static string CacheFolder => Path.Combine(GameLoop.Host.DataFolder, "VCache");

    private static SceneObject RetryButton => Scene.FindAll<Button>().Last(static button => button.Object.Name == "Try again").Object;

    private static HeadlessHost StartOnUnresponsiveDevice() => new(static () =>
    {
        PlatformServices.AppSetId = new UnresponsiveAppSetId();
        FirstScene.Build();
    });

    private static IEnumerable<string> GetVisibleTexts() => Scene.FindAll<Label>().Select(static label => label.Text);

    private sealed class UnresponsiveAppSetId : IAppSetId
    {
        public AppSetIdState State => AppSetIdState.Loading;

        public string? Value => null;

        public void Load()
        {
        }
    }
}
