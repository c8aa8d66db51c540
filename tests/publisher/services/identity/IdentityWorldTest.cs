/*
 * Gives derived tests a player who talks to the identity service through Identity, and to the
 * world outside the game through a second HTTP client made from World. Recover, Attach and Refresh
 * return unfinished tasks, which a test hands to Get if they must succeed, or to Refused or Why if
 * they must fail. Enter puts a session into Services, so that later requests made with them run in
 * the name of that account.
 */
using System.Net.Http.Json;
using System.Text.Json.Nodes;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Publisher.Tests.Services;

/// <summary>A player with the identity service, and with what lies outside the game: letters, pages and social networks.</summary>
public abstract class IdentityWorldTest : BackendTest
{
    private readonly HttpClient _browser;

    protected IdentityWorldTest()
    {
        _browser = new HttpClient(World.CreateHandler());
        Identity = new IdentityService(Services, ServiceEnvironment.Production);
    }

    protected IdentityService Identity { get; }

    public override void Dispose()
    {
        _browser.Dispose();
        base.Dispose();
    }

    /// <summary>Asks for something that must succeed.</summary>
    protected T Get<T>(Task<Result<T, IdentityServiceError>> task)
    {
        var result = Await(task);
        Assert.True(result.IsSuccessful, $"{result}");
        return result.SuccessValue;
    }

    /// <summary>Asks for something that must be refused.</summary>
    protected IdentityServiceError Refused<T>(Task<T> task)
        where T : Result<IdentityServiceError>
    {
        var result = Await(task);
        Assert.False(result.IsSuccessful);
        return result.ErrorValue;
    }

    /// <summary>
    /// Reduces a refusal to its category. It goes through Refused, so a request that succeeds fails
    /// the test here.
    /// </summary>
    protected IdentityServiceErrorCategory Why<T>(Task<T> task)
        where T : Result<IdentityServiceError> => Refused(task).Category;

    protected AccountCreated Create(LoginCredentials? login = null) => Get(Identity.Create(login, null, null, null, null, null));

    protected Task<Result<AccountCreated, IdentityServiceError>> Recover(LoginCredentials login, SecurityLoginCredentials? answer = null) =>
        Identity.Recover(login, null, null, null, answer, null);

    protected Task<Result<AccountUpdated, IdentityServiceError>> Attach(
        AccountCreated account, LoginCredentials login, SecurityLoginCredentials? answer = null) =>
        Identity.Attach(account.InstallCredentials, login, null, null, answer, null);

    /// <summary>
    /// The account must carry a QisToken. The single sign-on token is optional and is passed as
    /// null if there is none.
    /// </summary>
    protected Task<Result<AccountUpdated, IdentityServiceError>> Refresh(AccountCreated account, SecurityLoginCredentials? answer = null) =>
        Identity.RefreshToken(account.InstallCredentials, account.QisToken!.Token, answer, account.SsoToken?.Token, null);

    /// <summary>Makes further requests in the name of that account.</summary>
    protected AccountCreated Enter(AccountCreated account)
    {
        var player = account.GameAccount!.PlayerId;
        var session = new ServiceSession(null, player.ToQid(), Snid.QisGameAccount, new Snuid($"{player}"));
        session.SetPlayerId(player);
        session.SetToken(account.QisToken!.Token, account.QisToken.ExpiresAt);
        Services.SetSession(session);
        return account;
    }

    /// <summary>
    /// The network name is used twice, as a part of the address and as the key into LoginTypes, so
    /// it has to be valid for both.
    /// </summary>
    protected LoginCredentials SignInAt(string network = "FB", string person = "1001")
    {
        var token = (string?)Visit($"https://people.example/{network}/{person}/tokens", new { })["token"];
        return new LoginCredentials(IdentityServiceUtils.LoginTypes[network], null, token);
    }

    protected JsonNode LastLetter(string address) => Visit($"https://letters.example/?to={address}")[0]!;

    protected string LastCode(string address) => (string)LastLetter(address)["authCode"]!;

    /// <summary>
    /// Without a form this is a GET. Any form, even the empty object that SignInAt passes, makes it
    /// a POST with a JSON body. An unsuccessful status throws. An answer that is not JSON comes
    /// back as a JSON string, so callers get a node either way.
    /// </summary>
    protected JsonNode Visit(string address, object? form = null)
    {
        using var answer = (form == null ? _browser.GetAsync(new Uri(address)) : _browser.PostAsJsonAsync(address, form)).Result;
        var text = answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync().Result;
        return answer.Content.Headers.ContentType?.MediaType == "application/json" ? JsonNode.Parse(text)! : JsonValue.Create(text);
    }
}
