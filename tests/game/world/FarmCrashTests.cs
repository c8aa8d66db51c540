using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Kills a real process while it plays. The process runs this test program, and an environment variable makes it play.</summary>
public sealed class FarmCrashTests : IDisposable
{
    private const string FolderVariable = "KILLED_FARM_FOLDER";
    private const string SaveReportPrefix = "saved ";
    private const int BakeryPrice = 60;
    private const int TotalValue = 4 * BakeryPrice;
    private readonly string _folder = Directory.CreateTempSubdirectory("killed-farm-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void TheFarmIsCompleteWheneverTheProcessIsKilled()
    {
        var random = new Random(Seed: 11);
        for (var i = 0; i < 6; i++)
        {
            var lastReportedSave = PlayUntilKilled(TimeSpan.FromMilliseconds(random.Next(150)));

            // The process may have saved the farm once more without reporting it.
            using var farm = new RunningFarm(ConfigureBalance, _folder);
            Assert.InRange(farm.Player.orders.completedOrders, lastReportedSave, lastReportedSave + 1);
            Assert.Equal(TotalValue, farm.Player.softCurrency + (BakeryPrice * farm.Pool.GetGroup(GameMatcher.Building).Count));
            Assert.DoesNotContain(farm.Log, IsDamageReport);
            Assert.All(
                farm.Pool.GetGroup(GameMatcher.GridElement).Entities,
                item => Assert.Same(item, farm[item.gridElement.origin.x, item.gridElement.origin.y]));
        }

        // For example: "The saved tomato no longer fits at (2, 2)" or "The stored record 'player' cannot be read".
        static bool IsDamageReport(string message) =>
            message.StartsWith("The saved", StringComparison.Ordinal) || message.StartsWith("The stored", StringComparison.Ordinal);
    }

    /// <summary>Starts the process and kills it some time after its first save.</summary>
    /// <returns>The number of the last save that the process reported.</returns>
    private int PlayUntilKilled(TimeSpan timeAfterFirstSave)
    {
        var program = Path.ChangeExtension(typeof(FarmCrashTests).Assembly.Location, OperatingSystem.IsWindows() ? ".exe" : null);
        var start = new ProcessStartInfo(program) { RedirectStandardOutput = true };
        start.Environment[FolderVariable] = _folder;

        // Optimised code is not worth its compilation time in such a short process.
        start.Environment["DOTNET_TieredCompilation"] = "1";

        using var player = Process.Start(start)!;
        var lastSave = 0;
        Task? killTask = null;
        while (player.StandardOutput.ReadLine() is { } line)
        {
            if (line.StartsWith(SaveReportPrefix, StringComparison.Ordinal))
            {
                lastSave = int.Parse(line.AsSpan(SaveReportPrefix.Length), CultureInfo.InvariantCulture);
                killTask ??= Task.Delay(timeAfterFirstSave).ContinueWith(_ => player.Kill(), TaskScheduler.Default);
            }
        }

        killTask!.Wait();
        player.WaitForExit();
        return lastSave;
    }

    /// <summary>Makes bakeries sell for their purchase price, so the total of gold and bakeries never changes.</summary>
    private static void ConfigureBalance(ConfigData config) =>
        config.buildings["bakery"] =
            config.buildings["bakery"] with { purchaseCost = BakeryPrice, sellPrice = [BakeryPrice], maxLevel = 1 };

    /// <summary>
    /// Runs at the start of this test program. If the crash test has started the process, plays until the test kills the process.
    /// </summary>
    [ModuleInitializer]
    internal static void PlayIfRequested()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder)
        {
            return;
        }

        using var farm = new RunningFarm(ConfigureBalance, folder);
        if (farm.Player.orders.completedOrders == 0)
        {
            farm.BuyAllTiles();
            farm.Player.softCurrency = TotalValue;
        }

        while (true)
        {
            PlayRandomMove(farm);

            // The number of completed orders is used to number the saves.
            farm.Player.orders.completedOrders++;
            PlayerUtils.Save();
            Console.Out.WriteLine(SaveReportPrefix + farm.Player.orders.completedOrders);
        }
    }

    /// <summary>Buys or sells a bakery, buys a plant, and moves a random item to a random tile.</summary>
    private static void PlayRandomMove(RunningFarm farm)
    {
        var buildings = farm.Pool.GetGroup(GameMatcher.Building).Entities;
        var isBuying = GameRandom.Range(0, 2) == 0;
        if (isBuying)
        {
            BuildingUtils.BuyBuilding("bakery");
        }
        else if (buildings.Length > 0)
        {
            UiUtils.Building.SetCurrentBuilding(buildings[0]);
            BuildingUtils.SellBuilding(buildings[0]);
        }

        CropUtils.BuyCrop("tomato", level: 2, spendCoin: false);
        Entity[] items = [.. farm.Pool.GetGroup(GameMatcher.GridElement).Entities.Where(static item => !item.isDestroy)];
        farm.Drop(items[GameRandom.Range(0, items.Length)], GameRandom.Range(0, 7), GameRandom.Range(0, 7));
    }
}
