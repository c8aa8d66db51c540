/*
 * Checks which body, token, app ID and custom header a service client sends for the different
 * request overloads. Three theories share one table, whose rows hold a description, a delegate
 * that starts the request and a string with the expected values. Two of them send the request, on
 * the client or on a decorator around it, and compare that string with the text that
 * FormatLastRequest builds from the last attempt. The third expects the same delegates to fail
 * before anything is sent. The remaining tests cover how JSON responses are read and how a body
 * that cannot be serialized is reported.
 */
using Quenza.Core.Net;
using Quenza.Qdk.Services.Common;
using Xunit;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;

namespace Publisher.Tests.Services;

/// <summary>Tests all overloads of a request, on the client itself and on a decorator with its own settings.</summary>
public class RequestOverloadTests : ServiceClientTestBase
{
    /// <summary>
    /// The client drops the body of a GET request, so the rows need a method that keeps it.
    /// </summary>
    private const WebMethod Put = WebMethod.Put;
    private const string Body = """{"a":1}""";
    /// <summary>
    /// Must serialize to exactly the text in Body, because rows with a map and rows with a text
    /// expect the same string.
    /// </summary>
    private static readonly Parameters BodyParameters = new() { ["a"] = 1 };
    private static readonly Dictionary<string, string> Headers = new() { ["x"] = "y" };
    /// <summary>
    /// Both values differ from those of the client and the decorator, so the app ID header and the
    /// start of the URL each reveal which settings were used.
    /// </summary>
    private static readonly ServicesSettings OtherSettings = new ServicesSettings.Builder
    {
        QuenzaAppId = "88",
        QuenzaServicesEnvironment = QuenzaServicesEnvironment.Staging,
    }.Build();
    /// <summary>
    /// Its token differs from the "player" token that the tests set on the client, which shows
    /// whether the session argument or the current session was used.
    /// </summary>
    private static readonly ServiceSession GuestSession = CreateSession("guest");

    /// <summary>The overloads, each with a short description and the values that it sends: body, token, app ID and custom header.</summary>
    /// <remarks>In the descriptions, "both" means a session and settings, and "all" also includes headers.</remarks>
    public static readonly TheoryData<string, Func<ServiceClientBase, string, Task>, string> Overloads = new()
    {
        { "json", static (client, uri) => client.RequestJson(uri, Put), "- player 77 -" },
        { "json, map", static (client, uri) => client.RequestJson(uri, Put, BodyParameters), $"{Body} player 77 -" },
        { "json, map, settings", static (client, uri) => client.RequestJson(uri, Put, BodyParameters, OtherSettings), $"{Body} player 88 -" },
        { "json, map, session", static (client, uri) => client.RequestJson(uri, Put, BodyParameters, GuestSession), $"{Body} guest 77 -" },
        { "json, map, both", static (client, uri) => client.RequestJson(uri, Put, BodyParameters, GuestSession, OtherSettings), $"{Body} guest 88 -" },
        { "json, map, all", static (client, uri) => client.RequestJson(uri, Put, BodyParameters, GuestSession, OtherSettings, Headers), $"{Body} guest 88 y" },
        { "json, text", static (client, uri) => client.RequestJsonWithString(uri, Put, Body), $"{Body} player 77 -" },
        { "json, text, settings", static (client, uri) => client.RequestJsonWithString(uri, Put, Body, OtherSettings), $"{Body} player 88 -" },
        { "map", static (client, uri) => client.RequestString(uri, Put, BodyParameters), $"{Body} player 77 -" },
        { "map, settings", static (client, uri) => client.RequestString(uri, Put, BodyParameters, OtherSettings), $"{Body} player 88 -" },
        { "nothing", static (client, uri) => client.RequestString(uri, Put), "- player 77 -" },
        { "text", static (client, uri) => client.RequestString(uri, Put, Body), $"{Body} player 77 -" },
        { "text, settings", static (client, uri) => client.RequestString(uri, Put, Body, OtherSettings), $"{Body} player 88 -" },
        { "text, both", static (client, uri) => client.RequestString(uri, Put, Body, GuestSession, OtherSettings), $"{Body} guest 88 -" },
        { "text, all", static (client, uri) => client.RequestString(uri, Put, Body, GuestSession, OtherSettings, Headers), $"{Body} guest 88 y" },
        { "map, session", static (client, uri) => client.RequestString(uri, Put, BodyParameters, GuestSession), $"{Body} guest 77 -" },
        { "map, both", static (client, uri) => client.RequestString(uri, Put, BodyParameters, GuestSession, OtherSettings), $"{Body} guest 88 -" },
        { "map, all", static (client, uri) => client.RequestString(uri, Put, BodyParameters, GuestSession, OtherSettings, Headers), $"{Body} guest 88 y" },
        { "simple, map", static (client, uri) => client.SimpleRequestString(uri, Put, BodyParameters, Headers), $"{Body} - 77 y" },
        { "simple, map, settings", static (client, uri) => client.SimpleRequestString(uri, Put, BodyParameters, Headers, OtherSettings), $"{Body} - 88 y" },
        { "simple, text", static (client, uri) => client.SimpleRequestString(uri, Put, Body, Headers, OtherSettings), $"{Body} - 88 y" },
        { "simple json", static (client, uri) => client.SimpleRequestJson(uri, Put, BodyParameters, Headers), $"{Body} - 77 y" },
        { "simple json, settings", static (client, uri) => client.SimpleRequestJson(uri, Put, BodyParameters, Headers, OtherSettings), $"{Body} - 88 y" },
    };

    /// <summary>
    /// The rows contain delegates, which xUnit cannot serialize, so they are enumerated when the
    /// test runs and not during discovery.
    /// </summary>
    [Theory]
    [MemberData(nameof(Overloads), DisableDiscoveryEnumeration = true)]
    public void EachOverloadSendsItsArguments(string overload, Func<ServiceClientBase, string, Task> sendRequest, string expectedValues)
    {
        // The rows without a session argument expect this token. The "simple" rows expect "-"
        // instead, which shows that they ignore the current session.
        Services.SetSession(CreateSession("player"));
        // The task is not awaited. The short body is not compressed on another thread, so the
        // attempt already exists when the call returns.
        sendRequest(Services, TestPath);
        // The description stands on both sides, so it cannot change the outcome but names the
        // failing row in the message.
        Assert.Equal($"{overload}: {expectedValues}", $"{overload}: {FormatLastRequest()}");
    }

    /// <summary>Settings that are passed to an overload take precedence over the settings of the decorator.</summary>
    [Theory]
    [MemberData(nameof(Overloads), DisableDiscoveryEnumeration = true)]
    public void ADecoratorReplacesTheDefaultSettings(
        string overload, Func<ServiceClientBase, string, Task> sendRequest, string expectedValues)
    {
        // App ID and environment differ from those of the client and of OtherSettings, so the
        // three sources of settings cannot be confused.
        var decoratorSettings = new ServicesSettings.Builder
        {
            QuenzaAppId = "99",
            QuenzaServicesEnvironment = QuenzaServicesEnvironment.Internal,
        }.Build();
        // The session is set on the inner client only. Rows that expect "player" therefore also
        // show that the decorator uses the session of the client it wraps.
        Services.SetSession(CreateSession("player"));
        using var decorator = new ServiceClientDecorator(Services, decoratorSettings);
        sendRequest(decorator, TestPath);

        // The expected values contain the app ID of the service client if the overload has no settings of its own.
        var usesDefaultSettings = expectedValues.Contains(TestAppId, StringComparison.Ordinal);
        // For example, "- player 77 -" contains the test app ID, so the URL must start with that
        // of the decorator. A row that ends in "guest 88 -" does not, so the URL of OtherSettings
        // is expected.
        var expectedUrl = usesDefaultSettings ? decoratorSettings.QuenzaServiceUrl! : OtherSettings.QuenzaServiceUrl!;
        Assert.StartsWith(expectedUrl, LastAttempt.Url, StringComparison.Ordinal);

        // Turns "- player 77 -" into "- player 99 -" and leaves rows with 88 as they are. This
        // works only while "77" occurs nowhere else in the expected values, such as in the body or
        // a token.
        var valuesWithDecoratorAppId = expectedValues.Replace(TestAppId, "99", StringComparison.Ordinal);
        Assert.Equal($"{overload}: {valuesWithDecoratorAppId}", $"{overload}: {FormatLastRequest()}");
    }

    /// <summary>
    /// Both failures must be reported through the returned task. An overload that threw an
    /// exception instead would fail this test.
    /// </summary>
    [Theory]
    [MemberData(nameof(Overloads), DisableDiscoveryEnumeration = true)]
    public void NoOverloadSendsARequestWithoutAPathOrAfterDisposal(
        string overload, Func<ServiceClientBase, string, Task> sendRequest, string expectedValues)
    {
        // These parameters belong to the shared test data, but are only used by other tests.
        _ = (overload, expectedValues);

        Services.SetSession(CreateSession("player"));
        Assert.Equal(TransportError.PreconditionFailed, GetError(sendRequest(Services, null!)));

        // The decorator gets the client's own settings and a valid path, so its disposal is the
        // only reason left for the request to fail.
        var decorator = new ServiceClientDecorator(Services, Settings);
        decorator.Dispose();
        Assert.Equal(TransportError.PreconditionFailed, GetError(sendRequest(decorator, TestPath)));
        // Checked once at the end, so it covers the null path as well as the disposed decorator.
        Assert.Empty(Attempts);
    }

    /// <summary>
    /// A null error stands for success. An array is accepted inside an object but not at the top
    /// level, although "[1]" is valid JSON.
    /// </summary>
    [Theory]
    [InlineData("{}", null)]
    [InlineData("""{"a":[1]}""", null)]
    [InlineData("[1]", TransportError.CouldNotDeserializeResponse)]
    [InlineData("no JSON", TransportError.CouldNotDeserializeResponse)]
    public void AJsonResponseMustBeAnObject(string response, TransportError? expectedError)
    {
        // The request has to be pending before Respond can answer it. Reading Result afterwards
        // does not block, because the task has completed by then.
        var task = Services.RequestJson(TestPath, WebMethod.Get);
        Respond(200, response);
        // ErrorValue is read only if the request failed.
        Assert.Equal(expectedError, task.Result.IsSuccessful ? null : task.Result.ErrorValue.ErrorType);
        // The raw text stays available even if it could not be deserialized.
        Assert.Equal(response, task.Result.Response!.Text);
        Assert.Equal(expectedError == null, task.Result.ResponseValue != null);
    }

    [Fact]
    public void AJsonRequestKeepsTheTransportError()
    {
        var task = Services.RequestJson(TestPath, WebMethod.Get);
        // The body is a valid JSON object, so the error can only come from the failed transfer and
        // must not be hidden by successful parsing.
        Respond(503, "{}", "HTTP/1.1 503");
        Assert.Equal(TransportError.InternalError, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
    }

    [Fact]
    public void ACircularBodyIsNotSent()
    {
        var circularBody = new Parameters();
        // The map contains itself, so serializing it could never end. The client has to turn this
        // into an error result instead of throwing.
        circularBody["self"] = circularBody;
        var result = Services.RequestString(TestPath, Put, circularBody).Result;
        Assert.Equal(TransportError.CouldNotSerializeRequest, result.ErrorValue.ErrorType);
        Assert.Empty(Attempts);
        Assert.Single(LoggedMessages);
    }

    /// <summary>
    /// The overloads return tasks of two unrelated result types, so the type is tested first and
    /// any other task fails in the cast. The task must have completed, because Result would block
    /// the test otherwise.
    /// </summary>
    private static TransportError GetError(Task completedTask) => completedTask is Task<ServiceClientResult<string>> textTask
        ? textTask.Result.ErrorValue.ErrorType
        : ((Task<ServiceClientResult<Parameters>>)completedTask).Result.ErrorValue.ErrorType;

    /// <summary>Returns the body, token, app ID and custom header of the last request, with "-" for missing values.</summary>
    private string FormatLastRequest()
    {
        var headers = LastAttempt.Headers;
        var token = headers.GetValueOrDefault("Authorization", "-").Replace("token ", "", StringComparison.Ordinal);
        // The app ID is read with the indexer, so a request without it fails the test with an
        // exception, whereas a missing body, token or custom header becomes "-". A request with
        // the header "token player" and no body gives "- player 77 -".
        return $"{LastRequestBody ?? "-"} {token} {headers["app-id"]} {headers.GetValueOrDefault("x", "-")}";
    }
}
