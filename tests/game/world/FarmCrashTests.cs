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
        var moments = new Random(11);
        for (var i = 0; i < 6; i++)
        {
            var saved = PlayUntilKilled(TimeSpan.FromMilliseconds(moments.Next(150)));

            using var farm = new RunningFarm(ConfigureBalance, _folder);
            Assert.InRange(farm.Player.orders.completedOrders, saved, saved + 1);
            Assert.Equal(TotalValue, farm.Player.softCurrency + (BakeryPrice * farm.Pool.GetGroup(GameMatcher.Building).Count));
            Assert.DoesNotContain(farm.Log, static message => message.StartsWith("The s", StringComparison.Ordinal));
            Assert.All(
                farm.Pool.GetGroup(GameMatcher.GridElement).Entities,
                item => Assert.Same(item, farm[item.gridElement.origin.x, item.gridElement.origin.y]));
        }
    }

    /// <summary>Starts the process, kills it after the given time, and returns the number of the last save that it reported.</summary>
    private int PlayUntilKilled(TimeSpan time)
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
                killTask ??= Task.Delay(time).ContinueWith(_ => player.Kill(), TaskScheduler.Default);
            }
        }

        killTask!.Wait();
        player.WaitForExit();
        return lastSave;
    }

    /// <summary>Buildings are sold for their price, so that the farm has the same value at any time.</summary>
    private static void ConfigureBalance(ConfigData config) =>
        config.buildings["bakery"] = config.buildings["bakery"] with { purchaseCost = BakeryPrice, sellPrice = [BakeryPrice], maxLevel = 1 };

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
            farm.Player.orders.completedOrders++;
            PlayerUtils.Save();
            Console.Out.WriteLine(SaveReportPrefix + farm.Player.orders.completedOrders);
        }
    }

    private static void PlayRandomMove(RunningFarm farm)
    {
        var buildings = farm.Pool.GetGroup(GameMatcher.Building).Entities;
        if (GameRandom.Range(0, 2) == 0)
        {
            BuildingUtils.BuyBuilding("bakery");
        }
        else if (buildings.Length > 0)
        {
            UiUtils.Building.SetCurrentBuilding(buildings[0]);
            BuildingUtils.SellBuilding(buildings[0]);
        }

        CropUtils.BuyCrop("tomato", level: 2, spendCoin: false);
        Entity[] items = [.. farm.Pool.GetGroup(GameMatcher.GridElement).Entities.Where(static e => !e.isDestroy)];
        farm.Drop(items[GameRandom.Range(0, items.Length)], GameRandom.Range(0, 7), GameRandom.Range(0, 7));
    }
}
