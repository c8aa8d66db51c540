using Quenza.Core.Net;
using Quenza.Core.QLogger;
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

    /// <summary>If the response contains no account, the detail is the name of the assembly that throws the exception.</summary>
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
    public void AFailedResponseReportsItsError(
        int status, string response, Category expectedCategory, string? expectedMessage, string? expectedDetail)
    {
        var task = StartCreatingAccount();
        Respond(status, response, status == 200 ? null : $"HTTP/1.1 {status}");
        var error = task.Result.ErrorValue;
        Assert.Equal(expectedCategory, error.Category);
        Assert.Equal(expectedMessage, error.Message);
        Assert.Equal(expectedDetail, error.Detail);
    }

    [Fact]
    public void AMalformedResponseDoesNotExposeTokensInLogs()
    {
        var task = StartCreatingAccount();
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
    public void ATransportErrorIsConverted(
        TransportError transportError, WebError? webError, string? message, Category expectedCategory, string expectedMessage)
    {
        using var request = new WebRequestManual(WebMethod.Post, "https://x", bytes: null);

        // The details of a web error are in the inner error.
        var failedResult = webError == null
            ? new TextResult(transportError, request, response: null, message)
            : new TextResult(
                transportError,
                request,
                response: null,
                "Web request error.",
                new WebResult(request, response: null, isRetryable: true, webError.Value, message).ErrorInfo);
        var error = IdentityServiceUtils.ParseIdentityServiceResponse(Task.FromResult(failedResult), static _ => 0).Result.ErrorValue;
        Assert.Equal(expectedCategory, error.Category);
        Assert.Equal(expectedMessage, error.Message);
        Assert.Equal(expectedCategory == Category.NoConnection, IdentityServiceUtils.IsRetryable(error.Category));
    }

    [Fact]
    public void AMissingCancelledOrFaultedRequestBecomesAnError()
    {
        Assert.Equal(
            new IdentityServiceError(code: 1, Category.PreconditionFailure, "Preconditions failure, Response null", detail: null),
            GetError(null));
        Assert.Equal("Task was canceled.", GetError(Task.FromCanceled<TextResult>(new CancellationToken(canceled: true))).Message);
        Assert.Equal("Task was faulted.", GetError(Task.FromException<TextResult>(new IOException())).Message);

        static IdentityServiceError GetError(Task<TextResult>? task) =>
            IdentityServiceUtils.ParseIdentityServiceResponse(task).Result.ErrorValue;
    }

    /// <summary>Each logger exists until the game ends, so a logger for each error would waste memory.</summary>
    [Fact]
    public void UnknownValuesAreLoggedByTheSameLogger()
    {
        var loggerFactory = new CountingLoggerFactory();
        LoggerFactory.Instance = loggerFactory;
        IdentityServiceUtils.AuthContextToString((AuthContext)99);
        var loggerCount = loggerFactory.LoggerCount;
        IdentityServiceUtils.AuthContextToString((AuthContext)99);
        Assert.Equal(loggerCount, loggerFactory.LoggerCount);
    }

    /// <summary>Unknown methods and missing responses count as a code.</summary>
    [Fact]
    public void TheVerificationMethodIsParsed()
    {
        Services.SetSession(CreateSession());
        var login = FacebookLogin;
        Assert.Equal(
            VerificationMethod.Link, GetResult(_identity.RequestAuthCode(login, locale: null, authContext: null), """{"method":"link"}"""));
        Assert.Equal(
            VerificationMethod.Code, GetResult(_identity.RequestAuthCode(login, locale: null, authContext: null), """{"method":"LINK"}"""));
        Assert.Equal(VerificationMethod.Code, GetResult(_identity.VerifyAccount(login, locale: null, ssoTokenValue: null), "null"));
    }

    [Fact]
    public void TheExistenceOfAnAccountIsParsed()
    {
        Assert.True(GetResult(_identity.UserAccountExists(FacebookLogin), """{"user_account_exists":true}"""));
        Assert.True(GetResult(_identity.GameAccountExists(FacebookLogin), """{"unknown":1,"game_account_exists":true}"""));
        Assert.False(GetResult(_identity.GameAccountExists(FacebookLogin), """{"game_account_exists":null}"""));
    }

    [Fact]
    public void AnImpersonatedAccountIsParsed()
    {
        Services.SetSession(CreateSession());
        const string Response = """{"account":{"app_id":5,"id":"7"},"token":{"token":"t","expires_at":"7200"}}""";
        var impersonation = GetResult(_identity.Impersonate(new Pid(7)), Response);
        Assert.Equal(5, impersonation.GameAccount!.AppId);
        Assert.Equal(new Pid(7), impersonation.GameAccount.PlayerId);
        Assert.Equal("t", impersonation.Token!.Token);
        Assert.Equal(DateTime.UnixEpoch, impersonation.Token.IssuedAt);
    }

    /// <summary>The accounts in the response are in the order of the logins. The response may be too short.</summary>
    [Fact]
    public void FoundAccountsAreMatchedToTheirLogins()
    {
        Services.SetSession(CreateSession());
        var steamLogin = new LoginCredentials(AuthenticationMethod.Steam, "you", secret: null);
        var accounts = GetResult(
            _identity.GameAccountsFromLoginCredentials(new HashSet<LoginCredentials> { FacebookLogin, steamLogin }),
            """[{"player_id":"7"}]""");
        var (login, account) = Assert.Single(accounts);
        Assert.Equal(FacebookLogin, login);
        Assert.Equal(new Pid(7), account!.PlayerId);
    }

    [Fact]
    public void AResponseWithoutAValueMustNotContainData()
    {
        Services.SetSession(CreateSession());
        var emptyUpdate = _identity.UpdateEmail(FacebookLogin, new InstallCredentials(1, "s"));
        Respond(200, """{"http_code":200,"data":null}""");
        Assert.True(emptyUpdate.Result.IsSuccessful);

        var updateWithData = _identity.UpdateEmail(FacebookLogin, new InstallCredentials(1, "s"));
        Respond(200, """{"http_code":200,"data":{}}""");
        Assert.Equal(Category.RequestParseException, updateWithData.Result.ErrorValue.Category);
    }

    private Task<Result<AccountCreated, IdentityServiceError>> StartCreatingAccount() =>
        _identity.Create(null, null, null, null, null, null);

    /// <summary>Responds to a request with the given data, and returns the result of the operation.</summary>
    private T GetResult<T>(Task<Result<T, IdentityServiceError>> task, string data)
    {
        Respond(200, $$"""{"http_code":200,"data":{{data}}}""");
        return task.Result.SuccessValue;
    }

    private sealed class CountingLoggerFactory : LoggerFactoryQLogger
    {
        public int LoggerCount { get; private set; }

        public override LoggerBase ForName(string name)
        {
            LoggerCount++;
            return base.ForName(name);
        }
    }
}
