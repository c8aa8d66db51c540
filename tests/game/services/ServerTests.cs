/*
 * Checks that plants can be merged while a sign-in is pending, whatever the backend does. Each
 * test prepares a fault or a missing network, restarts the game under it, and leaves the rest to
 * SignInWhilePlaying, which returns whether the sign-in succeeded. The farm must work in all
 * cases, but only a healthy or slow backend answers successfully.
 */
using System.Diagnostics;
using Backend;
using Nexo;
using Quenza.Qdk.Services.Common;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests that the farm can be played while the backend fails.</summary>
public sealed class ServerTests
{
    private const int Row = 3;
    private const double Haste = 10;
    /// <summary>
    /// This limit is in real time. It makes a sign-in that never ends fail the test instead of
    /// blocking it.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    [Theory]
    [InlineData(null, true)]
    [InlineData(FaultKind.Slow, true)]
    [InlineData(FaultKind.Silent, false)]
    [InlineData(FaultKind.Refusing, false)]
    [InlineData(FaultKind.Broken, false)]
    [InlineData(FaultKind.Lost, false)]
    public void TheFarmIsPlayedWhateverTheServersDo(FaultKind? fault, bool isAnswered)
    {
        using var game = new PlayedGame();
        if (fault is { } kind)
        {
            // The fault is added before the restart, so that the game already meets it while
            // starting.
            game.World.Faults.Add(new Fault(kind));
            game.Restart();
        }

        Assert.Equal(isAnswered, SignInWhilePlaying(game));
    }

    [Fact]
    public void TheFarmIsPlayedWithoutANetwork()
    {
        using var game = new PlayedGame();
        game.Restart(prepare: static () =>
        {
            Reachability.IsDisconnected = true;
            WebGateway.Handler = new NoServer();
        });
        Assert.False(SignInWhilePlaying(game));
    }

    /// <summary>Merges two plants while a request is pending, and runs the game until the request has ended.</summary>
    private static bool SignInWhilePlaying(PlayedGame game)
    {
        game.BuyAllTiles();
        // The array is a copy, because removing an item changes the group that is being
        // enumerated.
        foreach (var item in game.Pool.GetGroup(GameMatcher.Crop).Entities.ToArray())
        {
            BoardItems.Remove(item);
        }

        game.Host.RunFrames(2);
        game.Plant("tomato", 3, game.Middle - 1, Row);
        game.Plant("tomato", 3, game.Middle, Row);
        game.Host.RunFrames(3);

        var token = game.World.Sessions.SignIn(123, 47, TimeSpan.FromHours(1));
        // The task is not awaited, so that the merge below happens before its result is looked at.
        var login = ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<ServiceClientBase>().SetSessionFromJwt(token);
        game.Drag((game.Middle - 1, Row), (game.Middle, Row));
        Assert.Equal(4, game[game.Middle, Row]?.crop.data.level);

        // The backend works in real time. The game runs ten times as fast, so its timeouts leave three seconds for a response.
        var watch = Stopwatch.StartNew();
        for (var last = 0.0; !login.IsCompleted && watch.Elapsed < Patience; last += game.Host.FrameDuration / Haste)
        {
            // Each frame lasts ten times the real time since the previous one. If 0.05 s have
            // elapsed and 0.03 s are accounted for, the frame lasts 0.2 s, and the loop then adds
            // 0.2 / 10 = 0.02 s to the accounted time.
            game.Host.FrameDuration = (watch.Elapsed.TotalSeconds - last) * Haste;
            game.Host.RunFrames();
        }

        // This is checked first, because reading the result of an unfinished task would block the
        // thread.
        Assert.True(login.IsCompleted);
        return login.Result.IsSuccessful;
    }

    private sealed class NoServer : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            throw new HttpRequestException(HttpRequestError.NameResolutionError);
    }
}
