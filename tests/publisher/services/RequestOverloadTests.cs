using Quenza.Core.Net;
using Quenza.Qdk.Services.Common;
using Xunit;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;

namespace Publisher.Tests.Services;

/// <summary>Tests all overloads of a request, on the client itself and on a decorator with its own settings.</summary>
public class RequestOverloadTests : ServiceClientTestBase
{
    private const WebMethod Put = WebMethod.Put;
    private const string Body = """{"a":1}""";
    private static readonly Parameters BodyParameters = new() { ["a"] = 1 };
    private static readonly Dictionary<string, string> Headers = new() { ["x"] = "y" };
    private static readonly ServicesSettings OtherSettings = new ServicesSettings.Builder
    {
        QuenzaAppId = "88",
        QuenzaServicesEnvironment = QuenzaServicesEnvironment.Staging,
    }.Build();
    private static readonly ServiceSession GuestSession = CreateSession("guest");

    /// <summary>The overloads, each with the values that it sends: body, token, app ID and custom header.</summary>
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

    [Theory]
    [MemberData(nameof(Overloads), DisableDiscoveryEnumeration = true)]
    public void EachOverloadSendsItsArguments(string overload, Func<ServiceClientBase, string, Task> request, string expected)
    {
        Services.SetSession(CreateSession("player"));
        request(Services, "a");
        Assert.Equal($"{overload}: {expected}", $"{overload}: {FormatLastRequest()}");

        var ownSettings = new ServicesSettings.Builder
        {
            QuenzaAppId = "99",
            QuenzaServicesEnvironment = QuenzaServicesEnvironment.Internal,
        }.Build();
        using var decorator = new ServiceClientDecorator(Services, ownSettings);
        request(decorator, "a");
        var usesOwnSettings = expected.Contains("77", StringComparison.Ordinal);
        Assert.Equal($"{overload}: {expected.Replace("77", "99", StringComparison.Ordinal)}", $"{overload}: {FormatLastRequest()}");
        Assert.StartsWith(
            usesOwnSettings ? ownSettings.QuenzaServiceUrl! : OtherSettings.QuenzaServiceUrl!, LastAttempt.Url, StringComparison.Ordinal);

        Assert.Equal(TransportError.PreconditionFailed, GetError(request(Services, null!)));

        decorator.Dispose();
        Assert.Equal(TransportError.PreconditionFailed, GetError(request(Services, "a")));
        Assert.Equal(2, Attempts.Count);

        string FormatLastRequest() =>
            $"{LastRequestBody ?? "-"} {LastAttempt.Headers.GetValueOrDefault("Authorization", "-").Replace("token ", "", StringComparison.Ordinal)} "
            + $"{LastAttempt.Headers["app-id"]} {LastAttempt.Headers.GetValueOrDefault("x", "-")}";

        static TransportError GetError(Task completed) => completed is Task<ServiceClientResult<string>> text
            ? text.Result.ErrorValue.ErrorType
            : ((Task<ServiceClientResult<Parameters>>)completed).Result.ErrorValue.ErrorType;
    }

    [Theory]
    [InlineData("{}", null)]
    [InlineData("""{"a":[1]}""", null)]
    [InlineData("[1]", TransportError.CouldNotDeserializeResponse)]
    [InlineData("no JSON", TransportError.CouldNotDeserializeResponse)]
    public void AJsonResponseMustBeAnObject(string response, TransportError? error)
    {
        var task = Services.RequestJson("a", WebMethod.Get);
        Respond(200, response);
        Assert.Equal(error, task.Result.IsSuccessful ? null : task.Result.ErrorValue.ErrorType);
        Assert.Equal(response, task.Result.Response!.Text);
        Assert.Equal(error == null, task.Result.ResponseValue != null);
    }

    [Fact]
    public void AJsonRequestKeepsTheTransportError()
    {
        var task = Services.RequestJson("a", WebMethod.Get);
        Respond(503, "{}", "HTTP/1.1 503");
        Assert.Equal(TransportError.InternalError, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
    }

    [Fact]
    public void ACircularBodyIsNotSent()
    {
        var circularBody = new Parameters();
        circularBody["self"] = circularBody;
        Assert.Equal(TransportError.CouldNotSerializeRequest, Services.RequestString("a", Put, circularBody).Result.ErrorValue.ErrorType);
        Assert.Empty(Attempts);
        Assert.Single(LoggedMessages);
    }
}
