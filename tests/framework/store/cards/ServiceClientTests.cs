/*
 * Checks how IapService retries, reads answers, builds requests and writes its log, without a real
 * network. For retries, Serve installs a Moody handler that plays status codes in order and notes
 * the time between requests in _waits, and Finish lets simulated time pass until the client is
 * done. Elsewhere Answer holds the server's reply and Asked the requests that arrived, and Await
 * fetches the result. Serve or Answer must be set before the service is called, because a request
 * may be sent at once.
 */
using System.Net;
using Framework.Tests.Network;
using Nexo;
using Quenza.Nexo.IAP;
using Xunit;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Framework.Tests.Store.Cards;

/// <summary>How the client of the payment service behaves when servers and networks do not.</summary>
public sealed class ServiceClientTests : NetworkTest
{
    /// <summary>
    /// Makes the handler throw HttpRequestException instead of answering. The test data contain the
    /// number as text.
    /// </summary>
    private const int NetworkError = -1;
    /// <summary>
    /// Makes the handler wait until the client cancels the request.
    /// </summary>
    private const int Silence = 0;

    /// <summary>Seconds from one request to the next.</summary>
    private readonly List<double> _waits = [];

    /// <summary>
    /// Server errors and network errors are retried after 1, 2 and 4 seconds, but 402 and 404 are
    /// final. For example, "502 0" gives one wait, then silence until the client gives up and
    /// returns the 502 that it already has. Null means that no answer ever arrived.
    /// </summary>
    [Theory]
    [InlineData(3, "-1 -1 -1 200", "1 2 4", 200)]
    [InlineData(3, "500 500 500 500 200", "1 2 4", 500)]
    [InlineData(3, "-1 -1 -1 -1", "1 2 4", null)]
    [InlineData(3, "0", "", null)]
    [InlineData(3, "502 0", "1", 502)]
    [InlineData(3, "503 -1 402", "1 2", 402)]
    [InlineData(0, "503", "", 503)]
    [InlineData(3, "404", "", 404)]
    public void OnlyWhatMayPassIsAskedAgain(int retries, string answers, string waits, int? status)
    {
        // In the second case, the 200 stays in the queue because three retries allow only four
        // requests.
        Serve([.. answers.Split(' ').Select(int.Parse)]);
        var purchase = Finish(new IapService(Settings().SetMaxRetries(retries).Build()).MakePurchase(new PurchaseRequest()));

        Assert.Equal(status, purchase?.httpStatusCode);
        // The body says "status":true for error codes too, so success must also depend on the HTTP
        // status.
        Assert.Equal(status == 200, purchase?.status == true);
        // Rounded to whole seconds because Finish moves the time in steps and a wait can end
        // slightly late.
        Assert.Equal(waits, string.Join(' ', _waits.Select(static wait => (int)Math.Round(wait))));
    }

    [Fact]
    public void NoWaitIsLongerThanTheLongest()
    {
        Serve(500, 500, 500, 500);
        // The first wait would be 20 seconds, but the maximum of 5 applies to it as well as to
        // later ones. The number of retries is left at its default, which gives three waits here.
        var settings = Settings().SetInitialRetryDelay(TimeSpan.FromSeconds(20)).SetMaxRetryDelay(TimeSpan.FromSeconds(5)).Build();
        Finish(new IapService(settings).GetConfig("en_US"));
        Assert.Equal([5, 5, 5], _waits.Select(static wait => (int)Math.Round(wait)));
    }

    [Theory]
    [InlineData("jwt.abc", "Authorization=jwt.abc")]
    [InlineData("abc", "Authorization=abc Network-Id=1 App-Id=farm")]
    public void OnlyATokenThatDoesNotSayItNeedsAppAndNetwork(string token, string headers)
    {
        // Both cases set app and network, so their headers are missing from the first only because
        // of the token's prefix.
        Assert.NotNull(Await(new IapService(Settings().SetToken(token).SetAppId("farm").SetNetworkId(1).Build()).GetConfig("de_DE")));
        Assert.Equal([$"GET https://api-global.quenza.example/iap/v3/config?store=direct_pay_android&locale=de_DE|{headers}|"], Asked);
    }

    /// <summary>
    /// Text that is not JSON, an empty body, an array and a wrongly typed field all lead to null
    /// and a warning, although the status is 200.
    /// </summary>
    [Theory]
    [InlineData("<html>")]
    [InlineData("")]
    [InlineData("[1]")]
    [InlineData("""{"vendors":7}""")]
    public void AnOddAnswerIsNone(string body)
    {
        Answer = (200, body);
        Assert.Null(Await(new IapService(Settings().Build()).InitializePurchase("corn", "1", [], "USA", "USD", "en_US")));
        Assert.Contains(Console.All, static line => line.StartsWith("Warning: IapService: InitializePurchase: ", StringComparison.Ordinal));
    }

    /// <summary>
    /// Without word from the server, a player is not screened but authorised. A field that is null
    /// counts like one that is missing.
    /// </summary>
    [Theory]
    [InlineData("{}", false, true)]
    [InlineData("""{"screen_result":null,"auth_result":null,"player_data":null}""", false, true)]
    [InlineData("""{"screen_result":{"success":true},"auth_result":{"success":false},"player_data":{"saved_cards":[null]}}""", true, false)]
    public void ChecksOfWhichTheServerSaysNothingKeepTheirMeaning(string body, bool isScreened, bool isAuthorized)
    {
        Answer = (200, body);
        var answer = Await(new IapService(Settings().Build()).InitializePurchase("corn", "1", [], "USA", "USD", "en_US"))!;
        Assert.Equal((isScreened, isAuthorized), (answer.screen_result.success, answer.auth_result.success));
        // The third case has one saved card that is null. It is left out, so the list is empty
        // there too.
        Assert.Empty(new UserData(answer.player_data, "en_US", "USA").savedCards);
    }

    /// <summary>Servers and plug-ins of others read it, so each name, its place and each null count.</summary>
    [Fact]
    public void ThePlugInGetsTheTextThatItKnows()
    {
        var card = new SavedCard { brand = "b", card_number = "1", id = "i" };
        var player = new PlayerData { receipt_email = "rosa@farm.example", saved_cards = [card] };
        // ReplaceLineEndings joins the lines of the literal, since the JSON has no line breaks.
        // Apart from the user, the values are those of a new request, including the address and
        // the store.
        Assert.Equal(
            """
            {"vendors":[],"request":{"id":null},"product":{"name":null,"id":null,"description":null},
            "user":{"savedCards":[{"brand":"b","cardNumber":"1","id":"i"}],"email":"rosa@farm.example","localeCode":"de_AT",
            "country":"AUT"},
            "http":{"url":"https://api-global.quenza.example/iap/v3/purchases","headers":{"token":null,"snid":null,"appId":null},
            "body":{"client_id":0,"device":{"store":"direct_pay_android"}}},"localizations":null,"blocked_methods":null}
            """.ReplaceLineEndings(""),
            RecordJson.Write(new StripeLibraryPurchaseRequest { user = new UserData(player, "de_AT", "AUT") }));
    }

    [Fact]
    public void NewParametersEndWhatIsUnderWay()
    {
        Answer = (Silence, "");
        var service = new IapService(Settings().Build());
        var answer = service.GetConfig("en_US");
        // Waits until the server has the request, so that the new parameters meet one that is
        // really under way.
        Await(() => Asked.Count == 1);
        service.SetConfigurationParams(Settings().Build());
        // The caller gets null and no exception.
        Assert.Null(Await(answer));
    }

    [Fact]
    public void LongLogLinesBreakAtABlankWhereTheyHaveOne()
    {
        // Without the outer blanks, 2500 characters remain that offer no place to break, so they
        // are cut after every 1000.
        IapService.LogAsChunks(MessageKind.Log, $" {new string('a', 2500)} ");
        // A cut after 1000 characters would fall among the c's, so the line breaks at the blank
        // before them and the blank disappears.
        IapService.LogAsChunks(MessageKind.Log, $"{new string('b', 900)} {new string('c', 200)}");
        Assert.Equal([1000, 1000, 500, 900, 200], Console.All.Select(static line => line.Length - "Log: IapService: ".Length));
    }

    /// <summary>
    /// A token with this prefix works without app and network.
    /// </summary>
    private static StripeConfigurationParams.Builder Settings() => new StripeConfigurationParams.Builder().SetToken("JWT.1");

    private void Serve(params int[] answers) => WebGateway.Handler = new Moody(new Queue<int>(answers), _waits);

    /// <summary>Lets the time pass for which the client waits.</summary>
    private T Finish<T>(Task<T> answer)
    {
        // Stops after 1000 steps, at least 100 simulated seconds, so that an answer that never
        // comes cannot keep the loop running.
        for (var i = 0; i < 1000 && !answer.IsCompleted; i++)
        {
            Host.Now += TimeSpan.FromSeconds(0.1);
            // Lets other threads continue the client's work before the next frames run.
            Thread.Yield();
            Host.RunFrames(2);
        }

        return Await(answer);
    }

    private sealed class Moody(Queue<int> answers, List<double> waits) : HttpMessageHandler
    {
        /// <summary>
        /// Has no value before the first request, which therefore adds no wait.
        /// </summary>
        private DateTime? _last;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (_last is { } last)
            {
                waits.Add((Clock.UtcNow - last).TotalSeconds);
            }

            _last = Clock.UtcNow;
            // An empty queue throws, so a test must list a code for each request that it expects.
            var status = answers.Dequeue();
            if (status == Silence)
            {
                await Task.Delay(Timeout.Infinite, cancellationToken);
            }

            // A negative number cannot become a response, so the network error has to be sorted
            // out before the cast.
            return status == NetworkError
                ? throw new HttpRequestException("The network is away.")
                : new HttpResponseMessage((HttpStatusCode)status) { Content = new StringContent("""{"status":true}""") };
        }
    }
}
