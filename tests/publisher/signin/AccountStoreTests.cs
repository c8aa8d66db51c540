/*
 * Checks what the account store and the single sign-on token stores write to the preferences and
 * read back from them. Each test gets its own host, preferences and account store, and most tests
 * save small accounts or tokens that differ only in number and time of issue. Where the stored
 * format itself matters, a test writes the raw value under the key and lets the store read it.
 * Installation numbers identify accounts, and times of issue decide which one counts as the
 * newest.
 */
using Nexo;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.NexoUtil;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests how accounts and tokens are stored on the device.</summary>
public sealed class AccountStoreTests : IDisposable
{
    /// <summary>
    /// Ends with the app name that the constructor passes to the store. Both must change together,
    /// or the tests that write raw values would fill a key that the store does not read.
    /// </summary>
    private const string Key = "quenza_accounts_v2_app";
    private static readonly DateTime Morning = new(2026, 3, 2, 9, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Field initializers run in the order of the text, so the host exists before the preferences
    /// are created, and both exist before the constructor builds the store.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly NexoPreferences _preferences = new();
    private readonly AccountStorePreferences _accounts;

    public AccountStoreTests() => _accounts = new AccountStorePreferences(_preferences, "app");

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AccountsAreStoredOncePerInstallationInOrder()
    {
        _accounts.Save(CreateAccount(1, Morning));
        _accounts.Save(CreateAccount(2, Morning));
        // Saving an installation again replaces its entry in place. The calls 1, 2, 2, 1 must give
        // [1, 2], while removing and appending would give [2, 1].
        _accounts.Save(CreateAccount(2, Morning.AddHours(1)));
        _accounts.Save(CreateAccount(1, Morning.AddMinutes(1)));
        Assert.Equal([1, 2], GetInstallations(_accounts));
    }

    /// <summary>
    /// If no stored account is marked as the last one, it is the one with the newest token, or the first of several equally new accounts.
    /// </summary>
    [Fact]
    public void TheLastUsedAccountIsKnown()
    {
        _accounts.Save(CreateAccount(1, Morning));
        _accounts.Save(CreateAccount(2, Morning));
        // Both tokens were issued at 9:00, so the tie goes to installation 1, which was stored
        // first.
        Assert.Equal(1, GetLastUsedInstallation());

        _accounts.Save(CreateAccount(2, Morning.AddHours(1)));
        Assert.Equal(2, GetLastUsedInstallation());

        // The mark outweighs the time: installation 1 wins with its token from 9:00 although
        // installation 2 has one from 10:00.
        _accounts.SetLastUsedAccount(CreateAccount(1, Morning));
        Assert.Equal(1, GetLastUsedInstallation());

        // An account that is not stored cannot be the last one.
        _accounts.SetLastUsedAccount(CreateAccount(7, Morning));
        // The failed mark also ends the earlier mark on installation 1, so the newest token
        // decides again.
        Assert.Equal(2, GetLastUsedInstallation());

        long GetLastUsedInstallation() => _accounts.GetLastUsedAccount()!.InstallCredentials!.Identifier;
    }

    [Fact]
    public void AccountsCanBeDeleted()
    {
        _accounts.Save(CreateAccount(1, Morning));
        _accounts.Save(CreateAccount(2, Morning));
        _accounts.Delete(2);

        // Deleting a missing account has no effect.
        _accounts.Delete(7);
        Assert.Equal([1], GetInstallations(_accounts));

        _accounts.DeleteAll();
        Assert.Null(_accounts.GetLastUsedAccount());
        // The key itself must go, not just its content. An empty list left behind would fail here.
        Assert.False(_preferences.HasKey(Key));
    }

    [Fact]
    public void ADisposedStoreDoesNotChangeStoredAccounts()
    {
        _accounts.Save(CreateAccount(3, Morning));
        _accounts.Dispose();
        _accounts.Save(CreateAccount(4, Morning));
        _accounts.DeleteAll();
        // After Dispose the old store returns null instead of a list, so a second store on the
        // same preferences has to show that installation 3 survived and that 4 was never written.
        Assert.Null(_accounts.GetAccounts());
        Assert.Equal([3], GetInstallations(new AccountStorePreferences(_preferences, "app")));
    }

    [Fact]
    public void AWrittenAccountCanBeRead()
    {
        var account = CreateAccount(1, Morning);
        account.SetMetadata(new Dictionary<string, object?> { ["farm"] = "Old Mill", ["level"] = "3" });
        _accounts.Save(account);
        Assert.Equal(account, _accounts.GetLastUsedAccount());
    }

    [Fact]
    public void AccountsOfOtherVersionsCanBeRead()
    {
        // The three entries are null, one with an unknown field, and one whose time of issue is a
        // string instead of a number. None of them may stop the others from being read.
        _preferences.SetString(Key, """[null,{"unknown":{"a":[1]},"metadata":null},{"qis_token":{"token":"t","issued_at":"5"}}]""");

        // The null entry is skipped. Metadata is empty if null was stored, and null if nothing was stored.
        Assert.Equal([0, null], _accounts.GetAccounts()!.Select(static account => account.Metadata?.Count));
        // No entry is marked as the last one and only the third has a token, so the third is
        // chosen.
        Assert.Equal("t", _accounts.GetLastUsedAccount()!.QisToken!.Token);
    }

    [Fact]
    public void DamagedAccountsAreReportedAndKept()
    {
        // An object stands where a list is expected. Reading must throw and leave the text as it
        // was, because overwriting it would lose the accounts for good.
        _preferences.SetString(Key, "{}");
        Assert.Throws<Quenza.Core.JsonUtil.ParseException>(_accounts.GetAccounts);
        Assert.Equal("{}", _preferences.GetString(Key));
    }

    [Fact]
    public void OnlyTheNewestTokenIsSharedWithOtherApps()
    {
        var allTokens = new SsoTokenStorePreferences(_preferences, "app");
        var newestToken = new SingularSsoTokenStoreWrappingMultiple(allTokens);
        allTokens.Save(CreateToken(1, Morning));
        allTokens.Save(CreateToken(2, Morning.AddHours(1)));
        Assert.Equal(CreateToken(2, Morning.AddHours(1)), newestToken.Get());

        // Saving a token through this store replaces all others.
        newestToken.Save(CreateToken(3, Morning));
        // Token 3 is from 9:00 and thus older than token 2 from 10:00. If the others were kept,
        // Get would still return token 2.
        Assert.Equal([CreateToken(3, Morning)], allTokens.Get()!);

        newestToken.Delete();
        Assert.Null(newestToken.Get());
    }

    [Fact]
    public void TokensAreNotStoredIfSharingIsDisabled()
    {
        var factory = new SsoTokenStoreFactory();
        Assert.IsType<SsoTokenStorePreferences>(factory.CreateTokenStore(_preferences, "app", disableSso: false));

        // Only the behaviour of the disabled store is checked, not its type: it accepts a token
        // and then has none to return.
        var disabledStore = new SingularSsoTokenStoreWrappingMultiple(factory.CreateTokenStore(_preferences, "app", disableSso: true));
        disabledStore.Save(CreateToken(1, Morning));
        Assert.Null(disabledStore.Get());
    }

    /// <summary>The name of the login method is part of the stored key, so it must never change.</summary>
    [Theory]
    [InlineData("Facebook", AuthenticationMethod.Facebook)]
    [InlineData("SignInWithApple", AuthenticationMethod.SignInWithApple)]
    [InlineData("SignInWithGoogle", AuthenticationMethod.SignInWithGoogle)]
    public void ASignOutIsReadFromItsStoredKey(string storedName, AuthenticationMethod method)
    {
        // Writes the flag by hand, for example under quenza_accounts_v2_app_left_Facebook. Setting
        // it through the store would let a renamed method change both sides unnoticed.
        _preferences.SetBool($"{Key}_left_{storedName}", val: true);
        Assert.True(_accounts.HasSignedOutOf(method));
    }

    private static IEnumerable<long> GetInstallations(AccountStorePreferences store) =>
        store.GetAccounts()!.Select(static account => account.InstallCredentials!.Identifier);

    /// <summary>Creates the account of an installation of the game. Its token was issued at the given time.</summary>
    private static AccountDetails CreateAccount(long installation, DateTime issued) => new()
    {
        InstallCredentials = new InstallCredentials(installation, "secret"),
        GameAccount = new GameAccount(active: true, 5, logins: null, new Pid(installation + 100), created: false, default),
        QisToken = new QisToken("token", issued, issued.AddDays(1), authenticationContexts: null),
    };

    /// <summary>
    /// Tests compare a stored token with a second one created from the same arguments, so equality
    /// has to go by content.
    /// </summary>
    private static SsoTokenInfo CreateToken(long user, DateTime issued) => new(
        new UserAccount { Id = new Qid(user) },
        new SsoToken("token", issued, new HashSet<AuthenticationMethod> { AuthenticationMethod.Facebook }));
}
