/*
 * Signs a player in against a test backend that works, responds badly or cannot be reached, and
 * merges two plants before the sign-in is awaited. Both tests only prepare the failure and then
 * share SignInWhilePlaying, which plays, advances frames until the login task ends and returns its
 * result. A failed sign-in must therefore still complete, and must not disturb the merge.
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
public sealed class BackendFailureTests
{
    private const int Row = 3;
    private const double Speed = 10;
    /// <summary>
    /// Limit in real time, so that a login that never completes fails the test instead of blocking
    /// it.
    /// </summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(60);

    /// <summary>
    /// Null is the normal case without a fault. A slow backend must still sign the player in, while
    /// the other faults must lead to an unsuccessful result.
    /// </summary>
    [Theory]
    [InlineData(null, true)]
    [InlineData(FaultKind.Slow, true)]
    [InlineData(FaultKind.Silent, false)]
    [InlineData(FaultKind.Refusing, false)]
    [InlineData(FaultKind.Broken, false)]
    [InlineData(FaultKind.Lost, false)]
    public void TheGameCanBePlayedDespiteBackendFaults(FaultKind? fault, bool isSignInSuccessful)
    {
        using var game = new HeadlessGame();
        if (fault != null)
        {
            // The fault is added before the restart, so the game already meets it while starting.
            game.Backend.Faults.Add(new Fault(fault.Value));
            game.Restart();
        }

        Assert.Equal(isSignInSuccessful, SignInWhilePlaying(game));
    }

    [Fact]
    public void TheGameCanBePlayedWithoutANetworkConnection()
    {
        using var game = new HeadlessGame();
        game.Restart(configure: static () =>
        {
            Reachability.IsForcedOffline = true;
            SharedHttp.Handler = new UnreachableHandler();
        });
        Assert.False(SignInWhilePlaying(game));
    }

    /// <summary>Merges two plants while the player is being signed in. Returns whether signing in has succeeded.</summary>
    private static bool SignInWhilePlaying(HeadlessGame game)
    {
        game.BuyAllTiles();
        // The array is a copy, because removing items changes the group that is being enumerated.
        foreach (var item in game.Pool.GetGroup(GameMatcher.Crop).Entities.ToArray())
        {
            BoardItems.Remove(item);
        }

        game.Host.RunFrames(2);
        game.AddCrop("tomato", level: 3, game.CenterColumn - 1, Row);
        game.AddCrop("tomato", level: 3, game.CenterColumn, Row);
        game.Host.RunFrames(3);

        var token = game.Backend.Sessions.SignIn(playerId: 123, network: 47, TimeSpan.FromHours(1));
        var login = ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<ServiceClientBase>().SetSessionFromJwt(token);
        // The login has been started but not awaited, so the merge of two level 3 plants into one
        // of level 4 cannot rely on its result.
        game.Drag((game.CenterColumn - 1, Row), (game.CenterColumn, Row));
        Assert.Equal(4, game[game.CenterColumn, Row]?.crop.data.level);

        // The backend works in real time. The game runs ten times as fast, so its timeouts leave three seconds for a response.
        var stopwatch = Stopwatch.StartNew();
        var lastFrameTime = 0.0;
        while (!login.IsCompleted && stopwatch.Elapsed < Timeout)
        {
            var frameTime = stopwatch.Elapsed.TotalSeconds;
            // Each frame covers the real time since the previous one, multiplied by the speed: 20
            // ms become 0.2 seconds in the game.
            game.Host.FrameDuration = (frameTime - lastFrameTime) * Speed;
            game.Host.RunFrames();
            lastFrameTime = frameTime;
        }

        Assert.True(login.IsCompleted);
        return login.Result.IsSuccessful;
    }

    private sealed class UnreachableHandler : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            throw new HttpRequestException(HttpRequestError.NameResolutionError);
    }
}
