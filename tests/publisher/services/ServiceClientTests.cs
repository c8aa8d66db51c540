using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceClientTests : ServiceClientTest
{
    private static readonly Dictionary<string, string> Own = new() { ["app-id"] = "1", ["client-id"] = "1", ["Content-Type"] = "text/plain" };

    [Fact]
    public void ARequestCarriesWhatTheServicesAskFor()
    {
        Services.SetSession(CreateSession());
        Services.SetQvAppLoadId(9);
        var sent = Services.RequestString("/barn/eggs", WebMethod.Post, """{"a":1}""");
        Assert.Equal((Base + "barn/eggs", "POST", """{"a":1}"""), (Last.Url, Last.Method, SentText));
        Assert.Equal(
            "Authorization=token abc Content-Type=application/json Qv-App-Load-Id=9 app-id=77 client-id=3 network-id=24", HeadersOfLast());
        Answer(200, "[]");
        Assert.Equal(("[]", false), (sent.Result.ResponseValue, sent.Result.IsRetryable));
    }

    [Fact]
    public void ThereAreRulesForWhoseHeadersWin()
    {
        Services.RequestString("a", WebMethod.Get, "ignored", null, null, Own);
        Assert.Null(Last.Sent);
        Assert.Equal("Content-Type=text/plain app-id=77 client-id=3", HeadersOfLast());
        Services.SimpleRequestString("a", WebMethod.Post, "{}", Own);
        Assert.Equal("Content-Type=text/plain app-id=1 client-id=3", HeadersOfLast());
        Services.RequestString("a", WebMethod.Get, (string?)null, CreateSession("other"), null);
        Assert.Equal("Authorization=token other app-id=77 client-id=3 network-id=24", HeadersOfLast());

        Services.SetSession(CreateSession());
        Services.SetInternalAuth();
        Services.RequestString("a", WebMethod.Get);
        Assert.Equal("app-id=77 auth-type=app client-id=3", HeadersOfLast());
    }

    [Fact]
    public void ACallersHeadersDoNotKeepTheLastPlayersToken()
    {
        var headers = new Dictionary<string, string>();
        Services.SetSession(CreateSession());
        Services.RequestString("a", WebMethod.Get, (string?)null, null, null, headers);
        Services.SetSession(null);
        Services.RequestString("a", WebMethod.Get, (string?)null, null, null, headers);
        Assert.DoesNotContain("Authorization", Last.Headers.Keys);
        Assert.Empty(headers);
    }

    [Theory]
    [InlineData(511, true, false)]
    [InlineData(512, true, true)]
    [InlineData(600, false, false)]
    [InlineData(100_000, true, true)]
    public void LongBodiesArePackedWhenThatHelps(int length, bool isPlain, bool isPacked)
    {
        var random = new Random(1);
        var text = string.Concat(Enumerable.Range(0, length).Select(_ => isPlain ? 'a' : (char)random.Next(' ', '~')));
        Services.RequestString("a", WebMethod.Put, text);
        RunUntil(() => Attempts.Count > 0);
        Assert.Equal(isPacked ? "gzip" : null, Last.Headers.GetValueOrDefault("Content-Encoding"));
        Assert.Equal(text, SentText);
    }

    [Theory]
    [InlineData("zav.auth.EXPIRED", "", ZavError.AuthExpired)]
    [InlineData("zav.auth.invalidated", "", ZavError.AuthInvalidated)]
    [InlineData("zav.auth.networktokeninvalid", "", ZavError.NetworkTokenInvalid)]
    [InlineData("zav.auth.exception", "QIS.account.accountNotFound", ZavError.AuthException)]
    [InlineData("zav.auth.exception", "other", null)]
    [InlineData("zav.auth.userunknown", "", null)]
    public void ASessionExpiresOnceWhenTheGatewaySaysSo(string category, string message, ZavError? expected)
    {
        var told = new List<string>();
        Services.SessionExpired += (_, _) => told.Add("expired");
        Services.AuthenticationFailed += (_, args) => told.Add($"{args.ZavError} {args.ErrorMessage}");
        Refuse(Services.RequestString("early", WebMethod.Get));
        Services.SetSession(CreateSession());
        Refuse(Services.RequestString("a", WebMethod.Get, (string?)null, CreateSession(), null));
        Refuse(Services.SimpleRequestString("a", WebMethod.Get));
        Assert.Empty(told);

        Refuse(Services.RequestString("a", WebMethod.Get));
        Refuse(Services.RequestString("a", WebMethod.Get));
        Assert.Equal(expected == null ? [] : ["expired", $"{expected} {message}"], told);
        Assert.True(Services.HasUserAuth);

        void Refuse(Task<ServiceClientResult<string>> sent)
        {
            (Last.ResponseHeaders["ERROR-CATEGORY"], Last.ResponseHeaders["ERROR-MESSAGE"]) = (category, message);
            Answer(403, "", "HTTP/1.1 403");
            Assert.Equal(TransportError.InternalError, sent.Result.ErrorValue.ErrorType);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(100_000)]
    public void ARequestFromBeforeTheLoginEndsNoSession(int length)
    {
        Services.SetSession(CreateSession());
        var before = Services.RequestString("a", WebMethod.Post, new string('a', length));
        Services.SetSession(CreateSession("new"));
        var isExpired = false;
        Services.SessionExpired += (_, _) => isExpired = true;
        RunUntil(() => Attempts.Count > 0);
        Last.ResponseHeaders["ERROR-CATEGORY"] = "zav.auth.expired";
        Answer(403, "", "HTTP/1.1 403");
        RunUntil(() => before.IsCompletedSuccessfully);
        Assert.False(isExpired);
    }

    [Fact]
    public void ASilentServerIsNotWaitedFor()
    {
        var sent = Services.RequestString("a", WebMethod.Get);
        Host.Run(10.1);
        Assert.Equal((TransportError.Timeout, true, null), (sent.Result.ErrorValue.ErrorType, sent.Result.IsRetryable, sent.Result.Response));
        Answer(200, "late");
        Assert.False(sent.Result.IsSuccessful);
    }

    [Fact]
    public void AnAnswerIsHeardAfterALongPause()
    {
        var sent = Services.RequestString("a", WebMethod.Get);
        Last.Answer(200, "eggs");
        Last.downloadProgress = 1;
        Host.PauseFor(TimeSpan.FromMinutes(1));
        Host.RunFrames();
        Assert.Equal("eggs", sent.Result.ResponseValue);
    }

    [Theory]
    [InlineData(503, "HTTP/1.1 503", true, "Web request error.")]
    [InlineData(404, "HTTP/1.1 404", false, "Web request error.")]
    [InlineData(200, null, false, "Response text is null, which is not allowed by ServicesSettings.")]
    public void AFailedExchangeIsAnInternalError(int code, string? error, bool isRetryable, string message)
    {
        var sent = Services.RequestString("a", WebMethod.Get);
        Answer(code, null, error);
        Assert.Equal(
            (TransportError.InternalError, isRetryable, message, code),
            (sent.Result.ErrorValue.ErrorType, sent.Result.IsRetryable, sent.Result.ErrorInfo!.Message, sent.Result.Response!.Status));
    }

    [Fact]
    public void AMissingTextCanBeAllowed()
    {
        var settings = new ServicesSettings.Builder(Settings) { AllowNullHttpResponses = true }.Build();
        using var services = new ServiceClient(Client, settings, new DeviceInfoDefault());
        var sent = services.RequestString("a", WebMethod.Get);
        Answer(204);
        Assert.Equal((true, null), (sent.Result.IsSuccessful, sent.Result.ResponseValue));
    }

    [Fact]
    public void AClientWithoutAWebClientAnswersAnError()
    {
        Client.Dispose();
        Assert.Equal(TransportError.InternalError, Services.RequestString("a", WebMethod.Get).Result.ErrorValue.ErrorType);
    }

    [Fact]
    public void TheMostTalkativeLogShowsNoSecret()
    {
        LoggedFrom = LogLevel.Trace;
        const string Body = """
            {"egg":"white","external_logins":[{"secret":"s3cret"}],"pin":"s3cret","password":"s3cret","auth_code":"s3cret","more":"{\"token\":\"s3cret\"}"}
            """;
        Services.SetSession(CreateSession("s3cret"));
        var sent = Services.RequestString("a?session_id=s3cret", WebMethod.Post, Body);
        Last.ResponseHeaders["Set-Cookie"] = "s3cret";
        Last.ResponseHeaders["Content-Type"] = "application/json; charset=utf-8";
        Answer(500, Body, "HTTP/1.1 500");
        Assert.Contains("white", sent.Result.ToString(), StringComparison.Ordinal);
        ServiceUtils.ExtractResponse(sent.Result, null, 0, 0, static _ => 1, static _ => 0);

        string[] shown = [.. Logged, sent.Result.ToString(), new ServiceClient.CurlCall(sent.Result.Request!, Body).ToString()];
        Assert.Contains(shown, static line => line.StartsWith("Request #0 - Service Call to a?session_id=[Redacted]: {", StringComparison.Ordinal));
        Assert.Contains(shown, static line => line.Contains("white", StringComparison.Ordinal));
        Assert.All(shown, static line => Assert.DoesNotContain("s3cret", line, StringComparison.Ordinal));
    }

    private string HeadersOfLast() =>
        string.Join(' ', Last.Headers.OrderBy(static header => header.Key, StringComparer.Ordinal).Select(static header => $"{header.Key}={header.Value}"));
}
