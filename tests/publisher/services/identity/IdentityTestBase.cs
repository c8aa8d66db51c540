using System.Net.Http.Json;
using System.Text.Json.Nodes;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Publisher.Tests.Services;

/// <summary>
/// Provides the identity service with the complete backend, and access to simulated e-mails, web pages and social networks.
/// </summary>
public abstract class IdentityTestBase : BackendTestBase
{
    /// <summary>The ID of Ada Appleyard at the simulated social networks.</summary>
    protected const string AdaId = "1001";

    /// <summary>The ID of another person at the simulated social networks.</summary>
    protected const string OtherPersonId = "1002";

    private readonly HttpClient _browser;

    protected IdentityTestBase()
    {
        _browser = new HttpClient(Backend.CreateHandler());
        Identity = new IdentityService(Services, ServiceEnvironment.Production);
    }

    protected IdentityService Identity { get; }

    public override void Dispose()
    {
        _browser.Dispose();
        base.Dispose();
    }

    /// <summary>Waits for an operation that must succeed, and returns its value.</summary>
    protected T ExpectSuccess<T>(Task<Result<T, IdentityServiceError>> task)
    {
        var result = Await(task);
        Assert.True(result.IsSuccessful, $"{result}");

        return result.SuccessValue;
    }

    /// <summary>Waits for an operation that must fail, and returns its error.</summary>
    protected IdentityServiceError ExpectError<T>(Task<T> task)
        where T : Result<IdentityServiceError>
    {
        var result = Await(task);
        Assert.False(result.IsSuccessful);

        return result.ErrorValue;
    }

    /// <summary>Waits for an operation that must fail with an error of the given category.</summary>
    protected void ExpectError<T>(IdentityServiceErrorCategory category, Task<T> task)
        where T : Result<IdentityServiceError> => Assert.Equal(category, ExpectError(task).Category);

    protected AccountCreated CreateAccount(LoginCredentials? login = null) => ExpectSuccess(StartCreatingAccount(login));

    protected Task<Result<AccountCreated, IdentityServiceError>> StartCreatingAccount(LoginCredentials? login) => Identity.Create(
        login,
        locale: null,
        marketingOptIn: null,
        advertisementIdentifiers: null,
        securityLoginCredentials: null,
        customAttributes: null);

    protected Task<Result<AccountCreated, IdentityServiceError>> RecoverAccount(
        LoginCredentials login, SecurityLoginCredentials? solvedChallenge = null) =>
        Identity.Recover(
            login, locale: null, marketingOptIn: null, advertisementIdentifiers: null, solvedChallenge, customAttributes: null);

    protected Task<Result<AccountUpdated, IdentityServiceError>> AttachLogin(
        AccountCreated account, LoginCredentials login, SecurityLoginCredentials? solvedChallenge = null) =>
        Identity.Attach(account.InstallCredentials, login, locale: null, marketingOptIn: null, solvedChallenge, customAttributes: null);

    protected Task<Result<AccountUpdated, IdentityServiceError>> RefreshToken(
        AccountCreated account, SecurityLoginCredentials? solvedChallenge = null) =>
        Identity.RefreshToken(
            account.InstallCredentials, account.QisToken!.Token, solvedChallenge, account.SsoToken?.Token, customAttributes: null);

    /// <summary>Sends all further requests with the session of an account.</summary>
    protected AccountCreated UseSessionOf(AccountCreated account)
    {
        var playerId = account.GameAccount!.PlayerId;
        var session = new ServiceSession(password: null, playerId.ToQid(), Snid.QisGameAccount, new Snuid($"{playerId}"));
        session.SetPlayerId(playerId);
        session.SetToken(account.QisToken!.Token, account.QisToken.ExpiresAt);
        Services.SetSession(session);
        return account;
    }

    /// <summary>Signs a person in at a simulated social network, and returns the login for the identity service.</summary>
    protected LoginCredentials CreateNetworkLogin(string network = "FB", string personId = AdaId)
    {
        var token = (string?)RequestPage($"https://people.example/{network}/{personId}/tokens", new { })["token"];
        return new LoginCredentials(IdentityServiceUtils.LoginTypes[network], identifier: null, token);
    }

    protected JsonNode GetLastEmail(string emailAddress) => RequestPage($"https://letters.example/?to={emailAddress}")[0]!;

    protected LoginCredentials CreateFacebookLogin(string personId = AdaId) => CreateNetworkLogin("FB", personId);

    protected string GetLastCode(string emailAddress) => (string)GetLastEmail(emailAddress)["authCode"]!;

    /// <summary>Requests a web page, or posts a form to the page. Returns the JSON or the text of the response.</summary>
    protected JsonNode RequestPage(string url, object? form = null)
    {
        var request = form == null ? _browser.GetAsync(new Uri(url)) : _browser.PostAsJsonAsync(url, form);
        using var response = request.Result;
        var text = response.EnsureSuccessStatusCode().Content.ReadAsStringAsync().Result;
        return response.Content.Headers.ContentType?.MediaType == "application/json" ? JsonNode.Parse(text)! : JsonValue.Create(text);
    }
}
