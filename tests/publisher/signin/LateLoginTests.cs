/*
 * Lets an automatic login and a choice of the player overlap and checks that the player's choice
 * wins, whichever is answered first. Two nested SlowDoor handlers each hold back one request, and
 * Answer releases them in a fixed order. The constructor leaves an account with the network login
 * on the servers and moves to another device, so that the player has an account to choose.
 */
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Logins that the program begins by itself while the player makes up his own mind.</summary>
public sealed class LateLoginTests : SignInBackendTest
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private readonly long _other;

    public LateLoginTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => SignInAt()));
        _other = IdOf(SignIn(Start().LoginWith(Facebook, true)));
        StartElsewhere();
    }

    [Theory]
    [InlineData("token/refresh", false)]
    [InlineData("token/refresh", true)]
    [InlineData("account/create", false)]
    [InlineData("account/create", true)]
    public void TheAccountThatThePlayerChoosesStays(string path, bool isFirst)
    {
        // A refresh needs a stored login, so an account is made first and the program started
        // again. Without one, the automatic login asks for a new account.
        if (path == "token/refresh")
        {
            SignIn(Flow.Login(true));
            Start();
        }

        var (own, wish) = Race(path, () => Flow.LoginWith(Facebook, false), isFirst);
        Assert.True(wish.IsSuccessful);
        // The automatic login succeeds only if its answer comes before the player's choice.
        Assert.Equal(isFirst, own.IsSuccessful);
        Assert.Equal((_other, _other), (IdOf(Flow.Account), Services.Session!.PlayerId.Value));
        Assert.Equal(_other, IdOf(SignIn(Start().Login(true))));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoHasSignedOutSinceStaysSignedOut(bool wasSignedIn)
    {
        SignIn(Flow.Login(true));
        if (!wasSignedIn)
        {
            Start();
        }

        // The choice includes the logout, so the refresh is answered only after the player has
        // signed out again.
        var (own, _) = Race("token/refresh", SignInAndOut, isFirst: false);
        Assert.Equal(IdentityError.Canceled, own.ErrorValue.IdentityError);
        Assert.Equal((null, null), (Flow.Account, Services.Session));

        async Task<Result<AccountDetails, IdentityErrorInfo>> SignInAndOut()
        {
            var result = await Flow.LoginWith(Facebook, false);
            Assert.True((await Flow.Logout(false)).IsSuccessful);
            return result;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoTakesTheOtherAccountIsNotBroughtBackByAServiceThatAsksMeanwhile(bool isFirst)
    {
        SignIn(Flow.Login(true));
        using var door = new SlowDoor(World.CreateHandler(), "account/recover");
        using var ownDoor = new SlowDoor(door, "token/refresh");
        WebGateway.Handler = ownDoor;
        // Here the player acts first and the automatic login starts while his request is held, the
        // reverse of the order in Race.
        var wish = Flow.Attach(Facebook);
        Await(() => door.IsReached);
        var own = AutomaticLogin.Run(() => Flow.Login(true));
        Await(() => ownDoor.IsReached);
        Answer(ownDoor, own, door, wish, isFirst);

        Assert.Equal(_other, IdOf(SignIn(wish)));
        Assert.Equal(_other, Services.Session!.PlayerId.Value);
        Assert.Equal([_other], Accounts.GetAccounts()!.Select(IdOf));
    }

    /// <summary>Lets the program and the player sign in at the same time.</summary>
    /// <param name="path">What the program asks for.</param>
    /// <param name="isFirst">Whether the program is answered first.</param>
    private (Result<AccountDetails, IdentityErrorInfo> Own, Result<AccountDetails, IdentityErrorInfo> Wish) Race(
        string path, Func<Task<Result<AccountDetails, IdentityErrorInfo>>> choose, bool isFirst)
    {
        using var door = new SlowDoor(World.CreateHandler(), "account/recover");
        // Requests pass the outer door first, then the inner one, then reach the servers, so each
        // door can stop its own path.
        using var ownDoor = new SlowDoor(door, path);
        WebGateway.Handler = ownDoor;
        var own = AutomaticLogin.Run(() => Flow.Login(true));
        Await(() => ownDoor.IsReached);
        var wish = choose();
        Await(() => door.IsReached);
        Answer(ownDoor, own, door, wish, isFirst);
        // Both tasks have completed in Answer, so reading the results does not block.
        return (own.Result, wish.Result);
    }

    private void Answer(SlowDoor ownDoor, Task own, SlowDoor door, Task wish, bool isFirst)
    {
        var (first, next) = isFirst ? ((ownDoor, own), (door, wish)) : ((door, wish), (ownDoor, own));
        first.Item1.Answers.SetResult();
        // The first operation must finish completely before the second answer is released, or the
        // order would be left to chance.
        Await(() => first.Item2.IsCompleted);
        next.Item1.Answers.SetResult();
        Await(() => next.Item2.IsCompleted);
        // The caller disposes the doors when it returns, so later requests need a new handler.
        WebGateway.Handler = World.CreateHandler();
    }
}
