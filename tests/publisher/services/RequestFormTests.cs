/*
 * Checks the overloads that send a request against one table, Forms, which describes the expected
 * request as a short line of text. Each form is called on the client itself and then through a
 * ServiceClientDecorator with settings of its own. Settings passed in the call win over those of
 * the decorator, which in turn win over those of the client. The remaining tests cover how answers
 * become JSON objects and how failures are reported.
 */
using Quenza.Core.Net;
using Quenza.Qdk.Services.Common;
using Xunit;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;

namespace Publisher.Tests.Services;

/// <summary>All forms of a request, on the client itself and on one with settings of its own around it.</summary>
public class RequestFormTests : ServiceClientTest
{
    private const WebMethod Put = WebMethod.Put;
    private const string Body = """{"a":1}""";
    /// <summary>
    /// Written as JSON, this map equals Body exactly, so forms that take a map and forms that take
    /// text can expect the same result.
    /// </summary>
    private static readonly Parameters Map = new() { ["a"] = 1 };
    private static readonly Dictionary<string, string> Headers = new() { ["x"] = "y" };
    /// <summary>
    /// The app id and environment differ from those of the client (77) and of the decorator (99),
    /// so the request reveals whose settings were used.
    /// </summary>
    private static readonly ServicesSettings Other = new ServicesSettings.Builder { QuenzaAppId = "88", QuenzaServicesEnvironment = QuenzaServicesEnvironment.Staging }.Build();
    /// <summary>
    /// Its token differs from "player", the token of the client's session, so the request shows
    /// which session was used.
    /// </summary>
    private static readonly ServiceSession Guest = CreateSession("guest");

    /// <summary>What is called, and what it sends: body, token, app id, own header.</summary>
    public static readonly TheoryData<string, Func<ServiceClientBase, string, Task>, string> Forms = new()
    {
        { "json", static (client, uri) => client.RequestJson(uri, Put), "- player 77 -" },
        { "json, map", static (client, uri) => client.RequestJson(uri, Put, Map), $"{Body} player 77 -" },
        { "json, map, settings", static (client, uri) => client.RequestJson(uri, Put, Map, Other), $"{Body} player 88 -" },
        { "json, map, session", static (client, uri) => client.RequestJson(uri, Put, Map, Guest), $"{Body} guest 77 -" },
        { "json, map, both", static (client, uri) => client.RequestJson(uri, Put, Map, Guest, Other), $"{Body} guest 88 -" },
        { "json, map, all", static (client, uri) => client.RequestJson(uri, Put, Map, Guest, Other, Headers), $"{Body} guest 88 y" },
        { "json, text", static (client, uri) => client.RequestJsonWithString(uri, Put, Body), $"{Body} player 77 -" },
        { "json, text, settings", static (client, uri) => client.RequestJsonWithString(uri, Put, Body, Other), $"{Body} player 88 -" },
        { "map", static (client, uri) => client.RequestString(uri, Put, Map), $"{Body} player 77 -" },
        { "map, settings", static (client, uri) => client.RequestString(uri, Put, Map, Other), $"{Body} player 88 -" },
        { "nothing", static (client, uri) => client.RequestString(uri, Put), "- player 77 -" },
        { "text", static (client, uri) => client.RequestString(uri, Put, Body), $"{Body} player 77 -" },
        { "text, settings", static (client, uri) => client.RequestString(uri, Put, Body, Other), $"{Body} player 88 -" },
        { "text, both", static (client, uri) => client.RequestString(uri, Put, Body, Guest, Other), $"{Body} guest 88 -" },
        { "text, all", static (client, uri) => client.RequestString(uri, Put, Body, Guest, Other, Headers), $"{Body} guest 88 y" },
        { "map, session", static (client, uri) => client.RequestString(uri, Put, Map, Guest), $"{Body} guest 77 -" },
        { "map, both", static (client, uri) => client.RequestString(uri, Put, Map, Guest, Other), $"{Body} guest 88 -" },
        { "map, all", static (client, uri) => client.RequestString(uri, Put, Map, Guest, Other, Headers), $"{Body} guest 88 y" },
        { "simple, map", static (client, uri) => client.SimpleRequestString(uri, Put, Map, Headers), $"{Body} - 77 y" },
        { "simple, map, settings", static (client, uri) => client.SimpleRequestString(uri, Put, Map, Headers, Other), $"{Body} - 88 y" },
        { "simple, text", static (client, uri) => client.SimpleRequestString(uri, Put, Body, Headers, Other), $"{Body} - 88 y" },
        { "simple json", static (client, uri) => client.SimpleRequestJson(uri, Put, Map, Headers), $"{Body} - 77 y" },
        { "simple json, settings", static (client, uri) => client.SimpleRequestJson(uri, Put, Map, Headers, Other), $"{Body} - 88 y" },
    };

    /// <summary>
    /// For example, "- player 77 -" means no body, the session and app id of the client, and no own
    /// header. The simple forms expect "-" as the token, because they send none even though the
    /// client has a session. Delegates cannot be serialized as test data, so the table is read only
    /// when the test runs.
    /// </summary>
    [Theory]
    [MemberData(nameof(Forms), DisableDiscoveryEnumeration = true)]
    public void EachFormSendsWhatItIsGiven(string form, Func<ServiceClientBase, string, Task> request, string expected)
    {
        Services.SetSession(CreateSession("player"));
        request(Services, "a");
        // The name of the form is compared along with the request, so that a failure tells which
        // entry it belongs to.
        Assert.Equal((form, expected), (form, Sent()));

        var own = new ServicesSettings.Builder { QuenzaAppId = "99", QuenzaServicesEnvironment = QuenzaServicesEnvironment.Internal }.Build();
        using var around = new ServiceClientDecorator(Services, own);
        request(around, "a");
        // The app id 77 appears only where the call passed no settings. Just these forms change to
        // 99 and to the URL of the decorator; the others keep 88 and the URL of Other.
        var isOwn = expected.Contains("77", StringComparison.Ordinal);
        Assert.Equal((form, expected.Replace("77", "99", StringComparison.Ordinal)), (form, Sent()));
        Assert.StartsWith(isOwn ? own.QuenzaServiceUrl! : Other.QuenzaServiceUrl!, Last.Url, StringComparison.Ordinal);

        // A missing address is reported through the result and not thrown by the call.
        Assert.Equal(TransportError.PreconditionFailed, ErrorOf(request(Services, null!)));
        // Disposing the decorator also ends the client inside it, so the request on Services below
        // fails. The using declaration disposes it once more at the end of the test, so Dispose
        // must allow a second call.
        around.Dispose();
        Assert.Equal(TransportError.PreconditionFailed, ErrorOf(request(Services, "a")));
        // Two requests were sent, one by the client and one through the decorator. The two that
        // failed their preconditions never became attempts.
        Assert.Equal(2, Attempts.Count);

        // Describes the latest attempt in the notation of the table, with "-" for whatever is
        // missing. The app id is read without a fallback, since every request must carry it.
        string Sent() =>
            $"{SentText ?? "-"} {Last.Headers.GetValueOrDefault("Authorization", "-").Replace("token ", "", StringComparison.Ordinal)} "
            + $"{Last.Headers["app-id"]} {Last.Headers.GetValueOrDefault("x", "-")}";

        // The forms return results with either text or a map, which the table hides behind a plain
        // Task, so the actual type must be found out before the error can be read.
        static TransportError ErrorOf(Task ended) => ended is Task<ServiceClientResult<string>> text
            ? text.Result.ErrorValue.ErrorType
            : ((Task<ServiceClientResult<Parameters>>)ended).Result.ErrorValue.ErrorType;
    }

    /// <summary>
    /// An empty object is a success. A list is valid JSON but not an object, so it fails in the
    /// same way as text that is no JSON.
    /// </summary>
    [Theory]
    [InlineData("{}", null)]
    [InlineData("""{"a":[1]}""", null)]
    [InlineData("[1]", TransportError.CouldNotDeserializeResponse)]
    [InlineData("no JSON", TransportError.CouldNotDeserializeResponse)]
    public void AJsonAnswerIsAnObject(string answer, TransportError? error)
    {
        var sent = Services.RequestJson("a", WebMethod.Get);
        Answer(200, answer);
        Assert.Equal(error, sent.Result.IsSuccessful ? null : sent.Result.ErrorValue.ErrorType);
        // The text of the answer stays available even if it could not be converted.
        Assert.Equal(answer, sent.Result.Response!.Text);
        Assert.Equal(error == null, sent.Result.ResponseValue != null);
    }

    [Fact]
    public void AFailureStaysTheSameAsJson()
    {
        var sent = Services.RequestJson("a", WebMethod.Get);
        // The body would be a valid object, but the status decides, and the error stays retryable
        // after the conversion to JSON.
        Answer(503, "{}", "HTTP/1.1 503");
        Assert.Equal((TransportError.InternalError, true), (sent.Result.ErrorValue.ErrorType, sent.Result.IsRetryable));
    }

    [Fact]
    public void AMapThatContainsItselfIsNotSent()
    {
        var endless = new Parameters();
        endless["self"] = endless;
        // Serializing fails before anything is sent, so the result is there at once and the
        // problem is logged a single time.
        Assert.Equal(TransportError.CouldNotSerializeRequest, Services.RequestString("a", Put, endless).Result.ErrorValue.ErrorType);
        Assert.Empty(Attempts);
        Assert.Single(Logged);
    }
}
