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
    private const int NetworkError = -1;
    private const int NoResponse = 0;

    /// <summary>The seconds between consecutive requests.</summary>
    private readonly List<double> _retryDelays = [];

    /// <summary>Among the status codes, -1 stands for a network error and 0 for a server that does not respond.</summary>
    [Theory]
    [InlineData(3, "-1 -1 -1 200", "1 2 4", 200)]
    [InlineData(3, "500 500 500 500 200", "1 2 4", 500)]
    [InlineData(3, "-1 -1 -1 -1", "1 2 4", null)]
    [InlineData(3, "0", "", null)]
    [InlineData(3, "502 0", "1", 502)]
    [InlineData(3, "503 -1 402", "1 2", 402)]
    [InlineData(0, "503", "", 503)]
    [InlineData(3, "404", "", 404)]
    public void OnlyTemporaryErrorsAreRetried(int retries, string statusCodes, string expectedDelays, int? status)
    {
        RespondWith([.. statusCodes.Split(' ').Select(int.Parse)]);
        var purchase = RunUntilCompleted(
            new IapService(CreateSettings().SetMaxRetries(retries).Build()).MakePurchase(new PurchaseRequest()));

        Assert.Equal(status, purchase?.httpStatusCode);
        Assert.Equal(status == 200, purchase?.status == true);
        Assert.Equal(expectedDelays, string.Join(' ', _retryDelays.Select(static wait => (int)Math.Round(wait))));
    }

    [Fact]
    public void TheRetryDelayHasAMaximum()
    {
        RespondWith(500, 500, 500, 500);
        var settings = CreateSettings().SetInitialRetryDelay(TimeSpan.FromSeconds(20)).SetMaxRetryDelay(TimeSpan.FromSeconds(5)).Build();
        RunUntilCompleted(new IapService(settings).GetConfig("en_US"));
        Assert.Equal([5, 5, 5], _retryDelays.Select(static wait => (int)Math.Round(wait)));
    }

    [Theory]
    [InlineData("jwt.abc", "Authorization=jwt.abc")]
    [InlineData("abc", "Authorization=abc Network-Id=1 App-Id=farm")]
    public void OnlyOpaqueTokensNeedAppAndNetwork(string token, string headers)
    {
        Assert.NotNull(
            WaitFor(new IapService(CreateSettings().SetToken(token).SetAppId("farm").SetNetworkId(1).Build()).GetConfig("de_DE")));
        Assert.Equal(
            [$"GET https://api-global.quenza.example/iap/v3/config?store=direct_pay_android&locale=de_DE|{headers}|"], ReceivedRequests);
    }

    [Theory]
    [InlineData("<html>")]
    [InlineData("")]
    [InlineData("[1]")]
    [InlineData("""{"vendors":7}""")]
    public void AnInvalidResponseIsReadAsNull(string body)
    {
        ServerResponse = (200, body);
        Assert.Null(WaitFor(new IapService(CreateSettings().Build()).InitializePurchase("corn", "1", [], "USA", "USD", "en_US")));
        Assert.Contains(
            Console.Lines, static line => line.StartsWith("Warning: IapService: InitializePurchase: ", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("{}", false, true)]
    [InlineData("""{"screen_result":null,"auth_result":null,"player_data":null}""", false, true)]
    [InlineData("""{"screen_result":{"success":true},"auth_result":{"success":false},"player_data":{"saved_cards":[null]}}""", true, false)]
    public void MissingChecksKeepTheirDefaults(string body, bool isScreened, bool isAuthorized)
    {
        ServerResponse = (200, body);
        var response = WaitFor(new IapService(CreateSettings().Build()).InitializePurchase("corn", "1", [], "USA", "USD", "en_US"))!;
        Assert.Equal(isScreened, response.screen_result.success);
        Assert.Equal(isAuthorized, response.auth_result.success);
        Assert.Empty(new UserData(response.player_data, "en_US", "USA").savedCards);
    }

    /// <summary>Other servers and plug-ins read this JSON, so all names, their order and null values must stay the same.</summary>
    [Fact]
    public void ThePlugInReceivesTheExpectedJson()
    {
        var card = new SavedCard { brand = "b", card_number = "1", id = "i" };
        var player = new PlayerData { receipt_email = "rosa@farm.example", saved_cards = [card] };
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
        WaitFor(() => ReceivedRequests.Count == 1);
        service.SetConfigurationParams(CreateSettings().Build());
        Assert.Null(WaitFor(request));
    }

    [Fact]
    public void LongLogLinesAreSplitAtSpaces()
    {
        IapService.LogAsChunks(MessageKind.Log, $" {new string('a', 2500)} ");
        IapService.LogAsChunks(MessageKind.Log, $"{new string('b', 900)} {new string('c', 200)}");
        Assert.Equal([1000, 1000, 500, 900, 200], Console.Lines.Select(static line => line.Length - "Log: IapService: ".Length));
    }

    private static StripeConfigurationParams.Builder CreateSettings() => new StripeConfigurationParams.Builder().SetToken("JWT.1");

    private void RespondWith(params int[] statusCodes) =>
        WebGateway.Handler = new ScriptedServer(new Queue<int>(statusCodes), _retryDelays);

    /// <summary>Advances the clock until the task is completed, so that the client's delays pass.</summary>
    private T RunUntilCompleted<T>(Task<T> task)
    {
        for (var i = 0; i < 1000 && !task.IsCompleted; i++)
        {
            Host.Now += TimeSpan.FromSeconds(0.1);
            Thread.Yield();
            Host.RunFrames(2);
        }

        return WaitFor(task);
    }

    private sealed class ScriptedServer(Queue<int> statusCodes, List<double> retryDelays) : HttpMessageHandler
    {
        private DateTime? _lastRequestTime;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (_lastRequestTime is { } last)
            {
                retryDelays.Add((Clock.UtcNow - last).TotalSeconds);
            }

            _lastRequestTime = Clock.UtcNow;
            var status = statusCodes.Dequeue();
            if (status == NoResponse)
            {
                await Task.Delay(Timeout.Infinite, cancellationToken);
            }

            return status == NetworkError
                ? throw new HttpRequestException("The network is away.")
                : new HttpResponseMessage((HttpStatusCode)status) { Content = new StringContent("""{"status":true}""") };
        }
    }
}
