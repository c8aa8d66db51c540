/*
 * Repeats each sign-in operation while OddDoor spoils a different request each time: the first,
 * then the second, and so on until a walk ends before the door's turn comes. Prepare builds the
 * starting situation on an undisturbed connection, Walk performs the operation, and StubbornPlayer
 * answers the code prompts. A spoiled walk may fail, but only with an error that carries no
 * exception, and the same walk must then succeed. The handler in WebGateway is shared, so it is
 * swapped in just before a walk and put back right after it.
 */
using System.Net;
using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Xunit;
using QuenzaAccountAuthCodeFlowBase = Quenza.Authentication.V2.QuenzaAccountAuthCodeFlowBase;

namespace Publisher.Tests.SignIn;

/// <summary>Servers that refuse one request, whichever it is, or answer it with something odd.</summary>
public sealed class RefusedAnswerTests : SignInBackendTest
{
    private const AuthenticationMethod Facebook = AuthenticationMethod.Facebook;
    private const AuthenticationMethod Email = AuthenticationMethod.QuenzaEmailUnverified;

    private readonly SimulatedLoginChannel _network;
    private readonly StubbornPlayer _player;

    public RefusedAnswerTests()
    {
        // This player takes the place of the one from the base class but borrows its captcha
        // solver. Flows started from now on get it through Settings.
        _player = new StubbornPlayer { ReadCode = LastCode, SolveCaptcha = Player.SolveCaptcha, Address = Ada };
        Settings.AuthenticationFlowCallbacks = _player;
        Channels.Add(_network = new SimulatedLoginChannel(Facebook, () => SignInAt()));
    }

    /// <summary>
    /// Combines every road with every answer: 19 roads and 4 answers give 76 cases.
    /// </summary>
    public static TheoryData<string, string> Roads { get; } = new MatrixTheoryData<string, string>(
        [
            "begin", "begin with the network", "come back", "come back without a token", "come back with the network", "come back with an address",
            "add the network", "take the network's account", "take off the network", "add an address", "take the address's account",
            "verify the address", "change the address", "claim an address", "claim the address", "look up", "sign out others",
            "come back as somebody doubtful", "begin as a machine",
        ],
        ["busy", "gone", "nonsense", "nothing"]);

    [Theory]
    [MemberData(nameof(Roads))]
    public void EachRoadEndsInAnAnswerAndCanBeWalkedAgain(string road, string answer)
    {
        var requests = 0;
        // `requests` is the zero-based position of the spoiled request. If a road sends three,
        // rounds 0 to 2 are refused, round 3 passes untouched and ends the loop, and the final
        // increment leaves 4.
        for (var isRefused = true; isRefused; requests++)
        {
            // Runs before the door is in place, so the requests of the preparation are not
            // counted.
            Prepare(road);
            using var door = new OddDoor(World.CreateHandler(), requests, answer);
            WebGateway.Handler = door;
            var result = Await(Walk(road));
            // Put back before the result is examined, so that the repeated walk and the next
            // preparation reach the servers.
            WebGateway.Handler = World.CreateHandler();
            isRefused = door.HasRefused;
            // A refused request need not fail the road, so success is accepted here as well.
            if (!result.IsSuccessful)
            {
                Assert.True(result.ErrorInfo?.Exception == null, $"Request {requests} of '{road}': {result}");
                // There is no new preparation in between: the repeat starts from whatever the
                // failed walk left behind, and that must not block it.
                result = Await(Walk(road));
                Assert.True(result.IsSuccessful, $"Again after request {requests} of '{road}': {result}");
            }

            // Holds after a first success as well as after a repeat: the session and the flow must
            // agree on the player.
            Assert.Equal((IdOf(Flow.Account), true), (Services.Session!.PlayerId.Value, Services.HasUserAuth));
        }

        // The untouched last round alone would give 1, so this proves that at least one request
        // was spoiled.
        Assert.True(requests > 1);
    }

    [Fact]
    public void WhoIsSignedOutWhileHeTypesACodeIsToldSo()
    {
        SignIn(Flow.LoginWith(Email, true));
        _player.Address = "bea@farm.example";
        // Set after the sign-in, so that the logout strikes during the code prompt of the update
        // and not during one of the sign-in. The pending update must then end as Canceled.
        _player.Meanwhile = () => Flow.Logout(false);
        Assert.Equal((IdentityError.Canceled, IdentityErrorCategory.EmailUpdate), WhyNot(Flow.InitiateEmailUpdate()));
    }

    /// <summary>
    /// Runs again for every round in the same test instance, so it first resets the servers, the
    /// device, the network and the player. Without that, an address changed in one round would
    /// carry over into the next.
    /// </summary>
    private void Prepare(string road)
    {
        World.DeleteAllData();
        StartElsewhere();
        _network.IsSilent = false;
        _player.Address = Ada;
        _player.GivesUpOnCodes = false;
        _player.Security = road == "begin as a machine" ? SecurityMethodChoice.Captcha : SecurityMethodChoice.EmailAuth;
        switch (road)
        {
            case "begin" or "begin as a machine":
                break;

            case "begin with the network" or "come back with the network":
                // The account now exists at the servers, and the restart makes the device forget
                // it. IsSilent is set only after this sign-in, for the road whose walk calls
                // Login(true) without naming Facebook.
                SignIn(Flow.LoginWith(Facebook, true));
                StartElsewhere();
                _network.IsSilent = road == "begin with the network";
                break;

            case "come back with an address":
                SignIn(Flow.LoginWith(Email, true));
                StartElsewhere();
                break;

            case "take the network's account" or "take the address's account":
                // The first account owns the login, and then a fresh device creates an anonymous
                // one. The Attach in the walk thus meets a login that belongs to somebody else.
                SignIn(Flow.LoginWith(road == "take the network's account" ? Facebook : Email, true));
                StartElsewhere();
                SignIn(Flow.CreateAnonymousAccount());
                break;

            case "take off the network":
                SignIn(Flow.LoginWith(Facebook, true));
                break;

            case "verify the address" or "claim the address":
                // While this is set the player cancels code prompts, so the account is signed in
                // with its code still unentered. It is cleared again so that the walk can enter
                // one.
                _player.GivesUpOnCodes = true;
                SignIn(Flow.LoginWith(Email, true));
                _player.GivesUpOnCodes = false;
                break;

            case "change the address" or "come back as somebody doubtful":
                SignIn(Flow.LoginWith(Email, true));
                // Changed after the sign-in, so the account has the first address and the walk's
                // prompts get the second.
                _player.Address = "bea@farm.example";
                break;

            default:
                SignIn(Flow.CreateAnonymousAccount());
                break;
        }

        if (road is "begin as a machine" or "come back as somebody doubtful")
        {
            // Added last, because the fault is meant for one time only and a sign-in of the
            // preparation could use it up.
            World.Faults.Add(new Fault(FaultKind.Challenge) { Times = 1 });
        }
    }

    /// <summary>
    /// Several roads share one call and differ only in what Prepare left behind. Each arm awaits
    /// its own task because the result types differ and tasks cannot be converted into one another,
    /// while the results can be converted to the common base.
    /// </summary>
    private async Task<Result<IdentityErrorInfo>> Walk(string road) => road switch
    {
        "begin" or "begin with the network" or "begin as a machine" or "come back" or "come back as somebody doubtful" => await Start().Login(true),
        "come back without a token" => await Flow.RecoverAnonymousAccount(Accounts.GetLastUsedAccount()!.InstallCredentials),
        "come back with the network" => await Flow.LoginWith(Facebook, true),
        "come back with an address" => await Flow.LoginWith(Email, false),
        "add the network" or "take the network's account" => await Flow.Attach(Facebook),
        "take off the network" => await Flow.Detach(Facebook),
        "verify the address" => await Flow.InitiateEmailVerification(),
        "change the address" => await Flow.InitiateEmailUpdate(),
        "claim an address" or "claim the address" => await Flow.AttributeEmail(),
        "look up" => await Flow.FetchAccountDetails(Flow.Account!.InstallCredentials!),
        "sign out others" => await Flow.InvalidateTokens(),
        _ => await Flow.Attach(Email),
    };

    /// <summary>A player who types his code until it is taken, but not for ever.</summary>
    private sealed class StubbornPlayer : ScriptedPlayer
    {
        /// <summary>
        /// Returns nothing to the caller, which learns the outcome only through the flow, by a
        /// submitted code or by Cancel.
        /// </summary>
        public override async void OnPromptAuthCode(QuenzaAccountAuthCodeFlowBase authCodeFlow)
        {
            await Meanwhile();
            // One spoiled request costs one try: if the first submission is refused, a new code is
            // requested and read for the second. After three failures the flow is cancelled, as an
            // open prompt would keep the walk waiting for ever.
            for (var tries = 0; tries < 3 && !GivesUpOnCodes; tries++)
            {
                if ((await authCodeFlow.SubmitCode(ReadCode(authCodeFlow.Identifier))).IsSuccessful)
                {
                    return;
                }

                await authCodeFlow.ResendCode();
            }

            authCodeFlow.Cancel();
        }
    }

    /// <summary>Keeps one request from the servers.</summary>
    private sealed class OddDoor(HttpMessageHandler servers, int place, string answer) : DelegatingHandler(servers)
    {
        private int _count;

        public bool HasRefused { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // Increment returns 1 for the first request, so place 0 spoils the first one. The
            // equality matches just once, and later requests pass. Interlocked keeps the count
            // right if requests overlap.
            if (Interlocked.Increment(ref _count) != place + 1)
            {
                return await base.SendAsync(request, cancellationToken);
            }

            HasRefused = true;
            // Covers four kinds of trouble: an error status without a body, an error status with a
            // readable error, success with a body that is no JSON, and success whose data is
            // empty. The servers do not see the spoiled request, so nothing changes there.
            var (status, text) = answer switch
            {
                "busy" => (HttpStatusCode.ServiceUnavailable, ""),
                "gone" => (HttpStatusCode.NotFound, """
                    {"success":false,"http_code":404,"status_code":1,"error_data":{"code":1,"category":"NOT_FOUND","message":"gone","detail":null}}
                    """),
                "nonsense" => (HttpStatusCode.OK, "<html>"),
                _ => (HttpStatusCode.OK, """{"success":true,"http_code":200,"status_code":0,"data":{}}"""),
            };
            return new HttpResponseMessage(status) { Content = new StringContent(text), RequestMessage = request };
        }
    }
}
