using System.Numerics;
using Game.Tests.Services;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Plays the game with random touches, keys and pauses, like a small child.</summary>
public sealed class RandomInputTests
{
    private const int InputCount = 2500;

    /// <summary>Errors that are expected when days pass between a request and its response. The game repeats these requests.</summary>
    private static readonly string[] ExpectedErrors =
        ["Request timeout", "The session has expired", "Invalid Player ID", "Qdk Session has failed"];

    /// <summary>Also tests that the game can be started again afterwards.</summary>
    /// <param name="playerLevel">The player's level, which determines what can be touched.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(9)]
    public void RandomInputCausesNoErrors(int playerLevel)
    {
        using var game = new HeadlessGame(configure: static () => new TestShop().Install(), hasAds: true);
        game.Player.xpLevel = playerLevel;
        PlayerUtils.EarnSoftCurrency(100_000);
        foreach (var product in game.Config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1000);
        }

        var random = new Random(Seed: playerLevel);
        for (var i = 0; i < InputCount && !GetUnexpectedErrors(game).Any(); i++)
        {
            SendRandomInput(game.Host, random);
            game.WaitForPendingRequests();
        }

        Assert.Equal([], GetUnexpectedErrors(game));
        game.Restart();
        Assert.Equal([], GetUnexpectedErrors(game));
    }

    private static IEnumerable<string> GetUnexpectedErrors(HeadlessGame game) =>
        game.Errors.Where(static error => !Array.Exists(ExpectedErrors, expected => error.Contains(expected, StringComparison.Ordinal)));

    private static void SendRandomInput(HeadlessHost host, Random random)
    {
        Vector2 GetRandomPosition() => new(random.Next(Screen.Width), random.Next(Screen.Height));
        switch (random.Next(10))
        {
            case 0:
                host.Drag(GetRandomPosition(), GetRandomPosition());
                break;
            case 1:
                HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Escape));
                host.RunFrames();
                break;
            case 2 when random.Next(20) == 0:
                // Up to 28 hours, so that a new daily challenge may start.
                host.PauseFor(TimeSpan.FromSeconds(random.Next(100_000)));
                break;
            case 3:
                host.Run(2);
                break;
            case 4 or 5 when Scene.FindAll<Button>() is { Count: > 0 } buttons:
                host.Tap(buttons[random.Next(buttons.Count)].Object);
                break;
            default:
                host.Tap(GetRandomPosition());
                break;
        }
    }
}
