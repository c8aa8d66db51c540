/*
 * Plays a headless game with 2500 random inputs, once for a player at level 1 and once at level 9,
 * and fails on errors that are not tolerated. Each round sends one input through Touch and then
 * waits for the answers, while Errors filters what the game has reported and stops the loop at the
 * first unexpected entry. A restart at the end checks the state that the random play has left
 * behind.
 */
using System.Numerics;
using Game.Tests.Services;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Plays the game with random touches, keys and pauses, like a small child.</summary>
public sealed class RandomTouchTests
{
    private const int Touches = 2500;

    /// <summary>Errors that are expected when days pass between a request and its response. The game repeats these requests.</summary>
    private static readonly string[] Lateness = ["Request timeout", "The session has expired", "Invalid Player ID", "Qdk Session has failed"];

    /// <param name="level">The player's level, which determines what can be touched.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(9)]
    public void TheGameStandsAChild(int level)
    {
        using var game = new PlayedGame(prepare: static () => new TestShop().Install(), hasAds: true);
        game.Player.xpLevel = level;
        PlayerUtils.EarnSoftCurrency(100_000);
        foreach (var product in game.Config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1000);
        }

        // The level is also the seed, so each case draws its own repeatable sequence of numbers.
        var child = new Random(level);
        for (var i = 0; i < Touches && !Errors(game).Any(); i++)
        {
            Touch(game.Host, child);
            game.AwaitAnswers();
        }

        Assert.Equal([], Errors(game));
        game.Restart();
        Assert.Equal([], Errors(game));
    }

    /// <summary>
    /// A tolerated text may stand anywhere in the message, but its case must match.
    /// </summary>
    private static IEnumerable<string> Errors(PlayedGame game) =>
        game.Errors.Where(static error => !Array.Exists(Lateness, late => error.Contains(late, StringComparison.Ordinal)));

    private static void Touch(HeadlessHost host, Random child)
    {
        Vector2 Somewhere() => new(child.Next(Screen.Width), child.Next(Screen.Height));
        switch (child.Next(10))
        {
            case 0:
                host.Drag(Somewhere(), Somewhere());
                break;
            case 1:
                HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
                host.RunFrames();
                break;
            // This pause comes in about 1 of 200 rounds (1/10 times 1/20). If the guard fails, the
            // round becomes a tap at a random position.
            case 2 when child.Next(20) == 0:
                host.PauseFor(TimeSpan.FromSeconds(child.Next(100_000)));
                break;
            case 3:
                host.Run(2);
                break;
            // The count must be checked first, because indexing an empty list would throw. Without
            // buttons, the default case taps somewhere instead.
            case 4 or 5 when Scene.FindAll<Button>() is { Count: > 0 } buttons:
                host.Tap(buttons[child.Next(buttons.Count)].Object);
                break;
            default:
                host.Tap(Somewhere());
                break;
        }
    }
}
