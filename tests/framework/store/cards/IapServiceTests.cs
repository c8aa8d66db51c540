/*
 * Tests IapService against simulated servers and in simulated time. The tests of retries call
 * RespondWith, which makes ScriptedServer play a list of status codes and write the time between
 * requests to _retryDelays, while RunUntilCompleted moves the clock so that the client's waits
 * pass. The other requests are answered from ServerResponse, and ReceivedRequests shows what was
 * sent. Two tests send nothing and check the JSON for the plug-in and the splitting of log lines.
 * A test prepares its server before it calls the service.
 */
using System.Net;
using Framework.Tests.Network;
using Nexo;
using Quenza.Nexo.IAP;
using Xunit;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Framework.Tests.Store.Cards;

/// <summary>Tests how the client of the payment service handles errors of servers and networks.</summary>
public sealed class IapServiceTests : NetworkTest
{
    /// <summary>
    /// The test data contain these numbers as text, so the constants and the data must change
    /// together.
    /// </summary>
    private const int NetworkError = -1;
    private const int NoResponse = 0;

    /// <summary>The seconds between consecutive requests.</summary>
    private readonly List<double> _retryDelays = [];

    /// <summary>
    /// The server responds with the given status codes, one after another. -1 stands for a network error and 0 for a server that does not
    /// respond. The expected status is null if the client returns no response.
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
    public void OnlyTemporaryErrorsAreRetried(int maxRetries, string statusCodes, string expectedDelays, int? expectedStatus)
    {
        // With "503 -1 402", the client waits 1 second after the 503 and 2 seconds after the
        // network error, then accepts the 402 as final. With five codes and three retries, the
        // fifth code is never requested.
        RespondWith([.. statusCodes.Split(' ').Select(int.Parse)]);
        var service = new IapService(CreateSettings().SetMaxRetries(maxRetries).Build());
        var response = RunUntilCompleted(service.MakePurchase(new PurchaseRequest()));

        // After "502 0", the client gives up on the silent second request and returns the last
        // response that it received, the 502. For "0" there is no earlier response, so the result
        // is null.
        Assert.Equal(expectedStatus, response?.httpStatusCode);
        // Even a scripted 500 has "status":true in its body, so the client must consider the HTTP
        // status before it reports success.
        Assert.Equal(expectedStatus == 200, response?.status == true);
        // The clock moves in steps, so a measured delay can be slightly longer than the configured
        // one. Rounding removes the difference.
        Assert.Equal(expectedDelays, string.Join(' ', _retryDelays.Select(static delay => (int)Math.Round(delay))));
    }

    [Fact]
    public void TheRetryDelayHasAMaximum()
    {
        // Four failures are enough for the first request and the three retries that are made
        // without SetMaxRetries.
        RespondWith(500, 500, 500, 500);
        var maxDelay = TimeSpan.FromSeconds(5);
        // The initial delay of 20 seconds is above the maximum, so even the first wait is cut to
        // 5.
        var settings = CreateSettings().SetInitialRetryDelay(TimeSpan.FromSeconds(20)).SetMaxRetryDelay(maxDelay).Build();
        RunUntilCompleted(new IapService(settings).GetConfig("en_US"));
        Assert.Equal([5, 5, 5], _retryDelays.Select(static delay => (int)Math.Round(delay)));
    }

    [Theory]
    [InlineData("jwt.abc", "Authorization=jwt.abc")]
    [InlineData("abc", "Authorization=abc Network-Id=1 App-Id=farm")]
    public void OnlyOpaqueTokensNeedAppAndNetwork(string token, string expectedHeaders)
    {
        // App and network are set for both tokens, so only the kind of token decides whether their
        // headers are sent. The prefix also counts in lower case.
        var service = new IapService(CreateSettings().SetToken(token).SetAppId("farm").SetNetworkId(1).Build());
        Assert.NotNull(WaitFor(service.GetConfig("de_DE")));
        const string configUrl = "https://api-global.quenza.example/iap/v3/config?store=direct_pay_android&locale=de_DE";
        Assert.Equal([$"GET {configUrl}|{expectedHeaders}|"], ReceivedRequests);
    }

    /// <summary>
    /// The status is 200 in each case, so only the body can cause the null: it is not JSON, empty,
    /// an array instead of an object, or an object with a number in place of a list.
    /// </summary>
    [Theory]
    [InlineData("<html>")]
    [InlineData("")]
    [InlineData("[1]")]
    [InlineData("""{"vendors":7}""")]
    public void AnInvalidResponseIsReadAsNull(string body)
    {
        ServerResponse = (200, body);
        var service = new IapService(CreateSettings().Build());
        Assert.Null(WaitFor(service.InitializePurchase("corn", requestId: "1", vendors: [], "USA", "USD", "en_US")));
        Assert.True(Console.Contains("Warning: IapService: InitializePurchase: "));
    }

    /// <summary>By default, a player is authorised but not screened, and has no saved cards.</summary>
    [Theory]
    [InlineData("{}", false, true)]
    [InlineData("""{"screen_result":null,"auth_result":null,"player_data":null}""", false, true)]
    [InlineData("""{"screen_result":{"success":true},"auth_result":{"success":false},"player_data":{"saved_cards":[null]}}""", true, false)]
    public void MissingChecksKeepTheirDefaults(string body, bool isScreened, bool isAuthorized)
    {
        ServerResponse = (200, body);
        var service = new IapService(CreateSettings().Build());
        var response = WaitFor(service.InitializePurchase("corn", requestId: "1", vendors: [], "USA", "USD", "en_US"))!;
        Assert.Equal(isScreened, response.screen_result.success);
        Assert.Equal(isAuthorized, response.auth_result.success);
        // The null entry in saved_cards is dropped, and a null player_data gives an empty list
        // instead of an exception.
        Assert.Empty(new UserData(response.player_data, "en_US", "USA").savedCards);
    }

    /// <summary>Other servers and plug-ins read this JSON, so all names, their order and null values must stay the same.</summary>
    [Fact]
    public void ThePlugInReceivesTheExpectedJson()
    {
        // Names change on the way to the plug-in: card_number becomes cardNumber, and
        // receipt_email becomes email.
        var card = new SavedCard { brand = "b", card_number = "1", id = "i" };
        var player = new PlayerData { receipt_email = "rosa@farm.example", saved_cards = [card] };
        // The line breaks in the literal only make it readable and are removed before the
        // comparison. Only the user is set, so everything else shows the defaults of a new
        // request.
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
    public void NewParametersCancelRunningRequests()
    {
        ServerResponse = (NoResponse, "");
        var service = new IapService(CreateSettings().Build());
        var request = service.GetConfig("en_US");
        // The request must have reached the server before the parameters change, or there might be
        // nothing under way to cancel.
        WaitFor(() => ReceivedRequests.Count == 1);
        service.SetConfigurationParams(CreateSettings().Build());
        Assert.Null(WaitFor(request));
    }

    /// <summary>A line of the log has at most 1000 characters.</summary>
    [Fact]
    public void LongLogLinesAreSplitAtSpaces()
    {
        // The outer spaces are dropped and none is left to split at, so the text is cut at the
        // limit into 1000, 1000 and 500.
        IapService.LogAsChunks(MessageKind.Log, $" {new string('a', 2500)} ");
        // These 1101 characters are too long for one line. The split is at the space, which
        // belongs to neither part.
        IapService.LogAsChunks(MessageKind.Log, $"{new string('b', 900)} {new string('c', 200)}");
        var lineLengths = Console.Lines.Select(static line => line.Length - "Log: IapService: ".Length);
        Assert.Equal([1000, 1000, 500, 900, 200], lineLengths);
    }

    /// <summary>
    /// This token type needs neither app nor network, so a test adds only the settings that it
    /// examines.
    /// </summary>
    private static StripeConfigurationParams.Builder CreateSettings() => new StripeConfigurationParams.Builder().SetToken("JWT.1");

    private void RespondWith(params int[] statusCodes) =>
        SharedHttp.Handler = new ScriptedServer(new Queue<int>(statusCodes), _retryDelays);

    /// <summary>Advances the clock until the task is completed, so that the client's delays pass.</summary>
    private T RunUntilCompleted<T>(Task<T> task)
    {
        // The limit of 1000 steps, at least 100 simulated seconds, ends the loop even if the task
        // never completes.
        for (var i = 0; i < 1000 && !task.IsCompleted; i++)
        {
            Host.Now += TimeSpan.FromSeconds(0.1);
            Thread.Yield();
            Host.RunFrames(2);
        }

        return WaitFor(task);
    }

    /// <summary>Responds with the given status codes, and records the delays between requests.</summary>
    private sealed class ScriptedServer(Queue<int> statusCodes, List<double> retryDelays) : HttpMessageHandler
    {
        /// <summary>
        /// Null before the first request, so four requests give three delays.
        /// </summary>
        private DateTime? _lastRequestTime;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (_lastRequestTime is { } last)
            {
                retryDelays.Add((Clock.UtcNow - last).TotalSeconds);
            }

            _lastRequestTime = Clock.UtcNow;
            // Throws if the client sends more requests than the script has codes.
            var status = statusCodes.Dequeue();
            if (status == NoResponse)
            {
                // Only cancellation by the client ends this wait, and it does so with an
                // exception.
                await Task.Delay(Timeout.Infinite, cancellationToken);
            }

            // The network error is handled first because HttpResponseMessage does not accept a
            // negative status code.
            return status == NetworkError
                ? throw new HttpRequestException("The network is away.")
                : new HttpResponseMessage((HttpStatusCode)status) { Content = new StringContent("""{"status":true}""") };
        }
    }
}
