using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Publisher.Tests.Services;

/// <summary>What the answers of the identity service and the failures on the way to it become.</summary>
public class IdentityAnswerTests : ServiceClientTest
{
    private const string Unreachable = "Gave up retrying after low-level network error: Cannot connect to destination host.";

    private static readonly LoginCredentials Me = new(AuthenticationMethod.Facebook, "me", "s");

    private readonly IdentityService _identity;

    public IdentityAnswerTests() => _identity = new IdentityService(Services, ServiceEnvironment.Production);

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
    public void AFailedAnswerNamesItsError(int status, string answer, Category category, string? message, string? detail)
    {
        var asked = _identity.Create(null, null, null, null, null, null);
        Answer(status, answer, status == 200 ? null : $"HTTP/1.1 {status}");
        var error = asked.Result.ErrorValue;
        Assert.Equal((category, message, detail), (error.Category, error.Message, error.Detail));
    }

    [Fact]
    public void ABrokenAnswerShowsNoTokenInALog()
    {
        var asked = _identity.Create(null, null, null, null, null, null);
        Answer(200, """ {"http_code":200,"data":{"qis_token":{"token":"precious","issued_at":5}}}""");
        Assert.Contains("precious", asked.Result.ErrorValue.Detail, StringComparison.Ordinal);
        Assert.DoesNotContain("precious", $"{asked.Result} {asked.Result.ErrorInfo}", StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(TransportError.InternalError, WebError.NoDns, "", Category.NoConnection, "No Internet connection.")]
    [InlineData(TransportError.InternalError, WebError.NoDns, null, Category.NoConnection, "No Internet connection.")]
    [InlineData(TransportError.InternalError, WebError.ProgressTimeout, "", Category.NoConnection, "Request timed out.")]
    [InlineData(TransportError.InternalError, WebError.Timeout, "late", Category.NoConnection, "late")]
    [InlineData(TransportError.InternalError, WebError.UnknownError, Unreachable, Category.NoConnection, Unreachable)]
    [InlineData(TransportError.InternalError, WebError.Canceled, "", Category.RequestParseException, "Null response got.")]
    [InlineData(TransportError.Timeout, null, "", Category.NoConnection, "")]
    [InlineData(TransportError.CouldNotSerializeRequest, null, "", Category.MalformedRequest, "Could not serialize request Post https://x")]
    [InlineData(TransportError.CouldNotDeserializeResponse, null, "odd", Category.RequestParseException, "odd")]
    public void AFailureOnTheWayIsExplained(TransportError transport, WebError? web, string? message, Category category, string expected)
    {
        using var request = new WebRequestManual(WebMethod.Post, "https://x", null);
        var cause = web == null ? null : new WebResult(request, null, true, web.Value, message).ErrorInfo;
        var failed = new TextResult(transport, request, null, web == null ? message : "Web request error.", cause);
        var error = IdentityServiceUtils.ParseIdentityServiceResponse(Task.FromResult(failed), static _ => 0).Result.ErrorValue;
        Assert.Equal((category, expected), (error.Category, error.Message));
        Assert.Equal(category == Category.NoConnection, IdentityServiceUtils.IsRetryable(error.Category));
    }

    [Fact]
    public void EveryEndOfARequestBecomesAResult()
    {
        static IdentityServiceError ErrorOf(Task<TextResult>? task) => IdentityServiceUtils.ParseIdentityServiceResponse(task).Result.ErrorValue;
        Assert.Equal(new IdentityServiceError(1, Category.PreconditionFailure, "Preconditions failure, Response null", null), ErrorOf(null));
        Assert.Equal("Task was canceled.", ErrorOf(Task.FromCanceled<TextResult>(new CancellationToken(true))).Message);
        Assert.Equal("Task was faulted.", ErrorOf(Task.FromException<TextResult>(new IOException())).Message);
    }

    [Fact]
    public void AnswersWithoutARecordOfTheirOwnAreRead()
    {
        Services.SetSession(CreateSession());
        Assert.Equal(VerificationMethod.Link, Ask(_identity.RequestAuthCode(Me, null, null), """{"method":"link"}"""));
        Assert.Equal(VerificationMethod.Code, Ask(_identity.RequestAuthCode(Me, null, null), """{"method":"LINK"}"""));
        Assert.Equal(VerificationMethod.Code, Ask(_identity.VerifyAccount(Me, null, null), "null"));
        Assert.True(Ask(_identity.UserAccountExists(Me), """{"user_account_exists":true}"""));
        Assert.True(Ask(_identity.GameAccountExists(Me), """{"x":1,"game_account_exists":true}"""));
        Assert.False(Ask(_identity.GameAccountExists(Me), """{"game_account_exists":null}"""));

        var impersonated = Ask(_identity.Impersonate(new Pid(7)), """{"account":{"app_id":5,"id":"7"},"token":{"token":"t","expires_at":"7200"}}""");
        Assert.Equal((5, new Pid(7), "t", DateTime.UnixEpoch), (impersonated.GameAccount!.AppId, impersonated.GameAccount.PlayerId, impersonated.Token!.Token, impersonated.Token.IssuedAt));

        var you = new LoginCredentials(AuthenticationMethod.Steam, "you", null);
        var accounts = Ask(_identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { Me, you }), """[{"player_id":"7"}]""");
        Assert.Equal(new Pid(7), Assert.Single(accounts).Value!.PlayerId);
        Assert.Equal(Me, accounts.Keys.Single());

        var update = _identity.UpdateEmail(Me, new InstallCredentials(1, "s"));
        Answer(200, """{"http_code":200,"data":null}""");
        Assert.True(update.Result.IsSuccessful);
        update = _identity.UpdateEmail(Me, new InstallCredentials(1, "s"));
        Answer(200, """{"http_code":200,"data":{}}""");
        Assert.Equal(Category.RequestParseException, update.Result.ErrorValue.Category);
    }

    private T Ask<T>(Task<Result<T, IdentityServiceError>> asked, string data)
    {
        Answer(200, $$"""{"http_code":200,"data":{{data}}}""");
        return asked.Result.SuccessValue;
    }
}
