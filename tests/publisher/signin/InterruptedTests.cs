/*
 * Plays sign-in operations against simulated servers while a handler in WebGateway cuts the
 * connection or holds an answer back. The first theory prepares accounts, breaks the operation at
 * request after request, starts the program again and repeats the operation over a working
 * connection. The second lets an answer arrive after another player has signed in. The roads are
 * plain strings that Prepare and Walk both interpret, so their wording decides which accounts
 * exist and which call is made.
 */
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Programs that die on the way to an account, at each of their requests in turn: before the servers get it, or before they have answered.</summary>
public sealed class InterruptedTests : SignInBackendTest
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    public InterruptedTests()
    {
        Channels.Add(new SimulatedLoginChannel(Facebook, () => SignInAt()));
        Player.Address = Ada;
    }

    /// <summary>
    /// The two lists are combined, so seven roads with two values each give 14 cases. A road that
    /// starts with "take" must end in the other account, which both Prepare and the test read from
    /// that prefix.
    /// </summary>
    public static TheoryData<string, bool> Roads { get; } = new MatrixTheoryData<string, bool>(
        ["start again", "add the network", "add an address", "take the other account", "take the address's account", "sign out others", "change the address"],
        [false, true]);

    [Theory]
    [MemberData(nameof(Roads))]
    public void ThePlayerIsOneOfThoseThatHeWasAndCanTryAgain(string road, bool isAnswerLost)
    {
        var requests = 0;
        // The number of requests let through grows by one until the operation ends undisturbed. An
        // operation with two requests is run with 0, 1 and 2 let through, and the counter ends at
        // 3.
        for (var isDead = true; isDead; requests++)
        {
            // Each round needs fresh accounts, because the broken attempt and its repetition have
            // changed the servers' data.
            var (mine, other) = Prepare(road);
            using var door = new DyingDoor(World.CreateHandler(), requests, isAnswerLost);
            WebGateway.Handler = door;
            var walk = Walk(road);
            Await(() => walk.IsCompleted || door.IsDead);
            isDead = door.IsDead;

            WebGateway.Handler = World.CreateHandler();
            var next = IdOf(SignInAgain());
            // Where the road needs no second account, other is 0 and the player has to be the one
            // he was.
            Assert.True(next == mine || next == other, $"After {requests} requests of '{road}' the player is somebody new.");

            // Nothing keeps him from the end of the road now.
            Assert.Equal(road.StartsWith("take", StringComparison.Ordinal) ? other : mine, IdOf(SignIn(Walk(road))));
        }

        // The counter is raised after the undisturbed round too, so 1 would mean that the
        // operation sent no request and nothing was interrupted.
        Assert.True(requests > 1);
    }

    [Theory]
    [InlineData("token/refresh")]
    [InlineData("account/attach")]
    [InlineData("detachLogin")]
    [InlineData("account/info")]
    [InlineData("account/invalidate")]
    [InlineData("email/attribute")]
    public void AnAnswerThatComesLateChangesNobodyElse(string path)
    {
        SignIn(Start().LoginWith(Email, true));
        if (path != "account/attach")
        {
            SignIn(Flow.Attach(Facebook));
        }

        using var door = new SlowDoor(World.CreateHandler(), path);
        WebGateway.Handler = door;
        var late = path switch
        {
            "token/refresh" => Flow.RefreshLogin(),
            "account/attach" => Flow.Attach(Facebook),
            "detachLogin" => Flow.Detach(Facebook),
            "account/info" => Flow.FetchAccountDetails(Flow.Account!.InstallCredentials!),
            "account/invalidate" => Flow.InvalidateTokens(),
            _ => Flow.AttributeEmail(),
        };
        // The request has to be on its way before the logout, or the answer would not be late.
        Await(() => door.IsReached);
        Assert.True(Await(Flow.Logout(false)).IsSuccessful);
        var next = SignIn(Flow.CreateAnonymousAccount());
        var known = $"{next.ToJson()}";
        door.Answers.SetResult();

        Assert.Equal(IdentityError.Canceled, WhyNot(late).Error);
        Assert.Equal((known, IdOf(next)), ($"{Flow.Account!.ToJson()}", Services.Session!.PlayerId.Value));
        Assert.Equal(known, $"{Assert.Single(Accounts.GetAccounts()!).ToJson()}");
    }

    /// <summary>A player who is signed in, and the account that somebody else has his login with, if the road needs one.</summary>
    private (long Mine, long Other) Prepare(string road)
    {
        World.DeleteAllData();
        StartElsewhere();
        long other = 0;
        if (road.StartsWith("take", StringComparison.Ordinal))
        {
            // Only "take the address's account" contains "address" here, so the other road of this
            // kind gets the network login.
            other = IdOf(SignIn(Flow.LoginWith(road.Contains("address", StringComparison.Ordinal) ? Email : Facebook, true)));
            StartElsewhere();
        }

        var mine = IdOf(SignIn(Flow.CreateAnonymousAccount()));
        if (road == "change the address")
        {
            SignIn(Flow.Attach(Email));
            // The address changes only after the old one is attached, so that the update has a new
            // address to ask for.
            Player.Address = "bea@farm.example";
        }

        return (mine, other);
    }

    /// <summary>As the game does: a token that is not accepted any more leaves what the installation was given.</summary>
    private AccountDetails SignInAgain()
    {
        var login = Await(Start().Login(true));
        return login.IsSuccessful ? login.SuccessValue : SignIn(Flow.RecoverAnonymousAccount(Accounts.GetLastUsedAccount()!.InstallCredentials));
    }

    /// <summary>
    /// Adding and taking an account are the same call. Only the accounts that Prepare has made
    /// decide which of them happens. A road without a case of its own ends in attaching the email
    /// address.
    /// </summary>
    private Task<Result<AccountDetails, IdentityErrorInfo>> Walk(string road) => road switch
    {
        "start again" => Start().Login(true),
        "add the network" or "take the other account" => Flow.Attach(Facebook),
        "sign out others" => Flow.InvalidateTokens(),
        "change the address" => Flow.InitiateEmailUpdate(),
        _ => Flow.Attach(Email),
    };

    /// <summary>Lets some requests through. Nobody hears any more from the others.</summary>
    private sealed class DyingDoor(HttpMessageHandler servers, int requests, bool isAnswerLost) : DelegatingHandler(servers)
    {
        private int _count;

        public bool IsDead { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // Requests may overlap, so the number is taken atomically.
            var number = Interlocked.Increment(ref _count);
            if (number <= requests)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            // With one request let through, the second still takes effect on the servers but its
            // answer is dropped, and the third never reaches them.
            if (isAnswerLost && number == requests + 1)
            {
                using var lost = await base.SendAsync(request, cancellationToken);
            }

            // Set only after the servers have finished with the lost request, because the test
            // goes on as soon as it sees this.
            IsDead = true;
            await Task.Delay(Timeout.Infinite, cancellationToken);
            // The endless delay ends only by cancellation, which throws by itself. The compiler
            // still needs an end without a return value.
            throw new OperationCanceledException();
        }
    }
}
