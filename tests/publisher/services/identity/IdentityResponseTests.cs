using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Publisher.Tests.Services;

/// <summary>Tests how responses and transport errors become the results of the identity service.</summary>
public class IdentityResponseTests : ServiceClientTestBase
{
    private const string UnreachableMessage = "Gave up retrying after low-level network error: Cannot connect to destination host.";

    private static readonly LoginCredentials FacebookLogin = new(AuthenticationMethod.Facebook, "me", "s");

    private readonly IdentityService _identity;

    public IdentityResponseTests() => _identity = new IdentityService(Services, ServiceEnvironment.Production);

    [Theory]
    [InlineData(200, """{"http_code":409,"error_data":{"code":4,"category":"qis.account.exists","message":"m","detail":{"a":"b"}}}""", Category.AccountAlreadyExists, "m", """{"a":"b"}""")]
    [InlineData(409, """{"http_code":409,"error_data":{"category":"qis.token.invalid"}}""", Category.InvalidAuthToken, null, null)]
    [InlineData(403, """{"http_code":403,"error_data":{"category":"zav.auth.expired"}}""", Category.SessionExpired, null, null)]
    [InlineData(503, """{"http_code":503,"error_data":{"category":"zav.timeout"}}""", Category.Timeout, null, null)]
    [InlineData(503, """{"http_code":503,"error_data":{"category":"zav.odd"}}""", Category.ZavError, null, null)]
    [InlineData(503, """{"http_code":503,"error_data":{"category":null}}""", Category.RequestParseException, null, null)]
    [InlineData(503, """{"http_code":503}""", Category.Unknown, "The response contains no error.", null)]
    [InlineData(503, "", Category.RequestParseException, "Null response got.", "HTTP/1.1 503")]
    [InlineData(200, "null", Category.RequestParseException, "The response is not a JSON object.", "null")]
    [InlineData(200, """{"http_code":200,"data":{"game_account":[]}}""", Category.RequestParseException, "Unexpected token 'ArrayBegin' expected 'Null, ObjectBegin'", """{"http_code":200,"data":{"game_account":[]}}""")]
    [InlineData(200, """{"http_code":200,"data":null}""", Category.RequestParseException, "The response contains no AccountCreated.", "Publisher")]
    [InlineData(200, """{"http_code":200,"data":{"qis_token":{"token":"\q"}}}""", Category.RequestParseException, "The response contains invalid text.", """{"http_code":200,"data":{"qis_token":{"token":"\q"}}}""")]
    public void AFailedResponseReportsItsError(int status, string response, Category category, string? message, string? detail)
    {
        var task = _identity.Create(null, null, null, null, null, null);
        Respond(status, response, status == 200 ? null : $"HTTP/1.1 {status}");
        var error = task.Result.ErrorValue;
        Assert.Equal(category, error.Category);
        Assert.Equal(message, error.Message);
        Assert.Equal(detail, error.Detail);
    }

    [Fact]
    public void AMalformedResponseDoesNotExposeTokensInLogs()
    {
        var task = _identity.Create(null, null, null, null, null, null);
        Respond(200, """ {"http_code":200,"data":{"qis_token":{"token":"precious","issued_at":5}}}""");
        Assert.Contains("precious", task.Result.ErrorValue.Detail, StringComparison.Ordinal);
        Assert.DoesNotContain("precious", $"{task.Result} {task.Result.ErrorInfo}", StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(TransportError.InternalError, WebError.NoDns, "", Category.NoConnection, "No Internet connection.")]
    [InlineData(TransportError.InternalError, WebError.NoDns, null, Category.NoConnection, "No Internet connection.")]
    [InlineData(TransportError.InternalError, WebError.ProgressTimeout, "", Category.NoConnection, "Request timed out.")]
    [InlineData(TransportError.InternalError, WebError.Timeout, "late", Category.NoConnection, "late")]
    [InlineData(TransportError.InternalError, WebError.UnknownError, UnreachableMessage, Category.NoConnection, UnreachableMessage)]
    [InlineData(TransportError.InternalError, WebError.Canceled, "", Category.RequestParseException, "Null response got.")]
    [InlineData(TransportError.Timeout, null, "", Category.NoConnection, "")]
    [InlineData(TransportError.CouldNotSerializeRequest, null, "", Category.MalformedRequest, "Could not serialize request Post https://x")]
    [InlineData(TransportError.CouldNotDeserializeResponse, null, "odd", Category.RequestParseException, "odd")]
    public void ATransportErrorIsConverted(TransportError transport, WebError? web, string? message, Category category, string expected)
    {
        using var request = new WebRequestManual(WebMethod.Post, "https://x", bytes: null);
        var cause = web == null ? null : new WebResult(request, response: null, isRetryable: true, web.Value, message).ErrorInfo;
        var failed = new TextResult(transport, request, response: null, web == null ? message : "Web request error.", cause);
        var error = IdentityServiceUtils.ParseIdentityServiceResponse(Task.FromResult(failed), static _ => 0).Result.ErrorValue;
        Assert.Equal(category, error.Category);
        Assert.Equal(expected, error.Message);
        Assert.Equal(category == Category.NoConnection, IdentityServiceUtils.IsRetryable(error.Category));
    }

    [Fact]
    public void EveryRequestOutcomeBecomesAResult()
    {
        static IdentityServiceError GetError(
            Task<TextResult>? task) => IdentityServiceUtils.ParseIdentityServiceResponse(task).Result.ErrorValue;
        Assert.Equal(
            new IdentityServiceError(1, Category.PreconditionFailure, "Preconditions failure, Response null", null), GetError(null));
        Assert.Equal("Task was canceled.", GetError(Task.FromCanceled<TextResult>(new CancellationToken(canceled: true))).Message);
        Assert.Equal("Task was faulted.", GetError(Task.FromException<TextResult>(new IOException())).Message);
    }

    [Fact]
    public void SimpleResponsesAreParsed()
    {
        Services.SetSession(CreateSession());
        Assert.Equal(VerificationMethod.Link, GetResult(_identity.RequestAuthCode(FacebookLogin, null, null), """{"method":"link"}"""));
        Assert.Equal(VerificationMethod.Code, GetResult(_identity.RequestAuthCode(FacebookLogin, null, null), """{"method":"LINK"}"""));
        Assert.Equal(VerificationMethod.Code, GetResult(_identity.VerifyAccount(FacebookLogin, locale: null, ssoTokenValue: null), "null"));
        Assert.True(GetResult(_identity.UserAccountExists(FacebookLogin), """{"user_account_exists":true}"""));
        Assert.True(GetResult(_identity.GameAccountExists(FacebookLogin), """{"x":1,"game_account_exists":true}"""));
        Assert.False(GetResult(_identity.GameAccountExists(FacebookLogin), """{"game_account_exists":null}"""));

        var impersonated = GetResult(
            _identity.Impersonate(new Pid(7)), """{"account":{"app_id":5,"id":"7"},"token":{"token":"t","expires_at":"7200"}}""");
        Assert.Equal(5, impersonated.GameAccount!.AppId);
        Assert.Equal(new Pid(7), impersonated.GameAccount.PlayerId);
        Assert.Equal("t", impersonated.Token!.Token);
        Assert.Equal(DateTime.UnixEpoch, impersonated.Token.IssuedAt);

        var steamLogin = new LoginCredentials(AuthenticationMethod.Steam, "you", secret: null);
        var accounts = GetResult(
            _identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { FacebookLogin, steamLogin }),
            """[{"player_id":"7"}]""");
        Assert.Equal(new Pid(7), Assert.Single(accounts).Value!.PlayerId);
        Assert.Equal(FacebookLogin, accounts.Keys.Single());

        var update = _identity.UpdateEmail(FacebookLogin, new InstallCredentials(1, "s"));
        Respond(200, """{"http_code":200,"data":null}""");
        Assert.True(update.Result.IsSuccessful);

        update = _identity.UpdateEmail(FacebookLogin, new InstallCredentials(1, "s"));
        Respond(200, """{"http_code":200,"data":{}}""");
        Assert.Equal(Category.RequestParseException, update.Result.ErrorValue.Category);
    }

    private T GetResult<T>(Task<Result<T, IdentityServiceError>> task, string data)
    {
        Respond(200, $$"""{"http_code":200,"data":{{data}}}""");
        return task.Result.SuccessValue;
    }
}
