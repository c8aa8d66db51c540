/*
 * Checks how player accounts and single sign-on tokens are kept in preferences: their order,
 * replacement, deletion, and the choice of the last used account. The stores under test write to
 * the shared _stored object, so a test can plant or inspect raw text there, or open a second store
 * on the same data. xUnit creates a new instance of the class for each test and disposes it
 * afterwards.
 */
using Nexo;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.NexoUtil;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>What a device remembers of its players.</summary>
public sealed class StoreTests : IDisposable
{
    /// <summary>
    /// Must equal the key that the store forms for "app"; otherwise the raw reads and writes below
    /// would miss its entry.
    /// </summary>
    private const string Key = "quenza_accounts_v2_app";
    private static readonly DateTime Morning = new(2026, 3, 2, 9, 0, 0, DateTimeKind.Utc);

    private readonly HeadlessHost _host = new();
    private readonly NexoPreferences _stored = new();
    private readonly AccountStorePreferences _accounts;

    public StoreTests() => _accounts = new AccountStorePreferences(_stored, "app");

    public void Dispose() => _host.Dispose();

    [Fact]
    public void KeepsOneAccountForEachInstallationInTheirOrder()
    {
        _accounts.Save(Account(1, Morning));
        _accounts.Save(Account(2, Morning));
        // Both tokens have the same issue time, and the account saved first wins the tie.
        Assert.Equal(1, _accounts.GetLastUsedAccount()!.InstallCredentials!.Identifier);

        _accounts.Save(Account(2, Morning.AddHours(1)));
        _accounts.Save(Account(1, Morning.AddMinutes(1)));
        // Saving an installation again replaces its entry in place, so the order stays 1, 2
        // although 2 was saved first this time. Account 2 is last used because its token dates
        // from 10:00, against 9:01 for account 1.
        Assert.Equal([1, 2], _accounts.GetAccounts()!.Select(static account => account.InstallCredentials!.Identifier));
        Assert.Equal(2, _accounts.GetLastUsedAccount()!.InstallCredentials!.Identifier);

        _accounts.SetLastUsedAccount(Account(1, Morning));
        Assert.Equal(1, _accounts.GetLastUsedAccount()!.InstallCredentials!.Identifier);
        // Installation 7 is not stored, so the choice of 1 lapses and the newest token decides
        // again.
        _accounts.SetLastUsedAccount(Account(7, Morning));
        Assert.Equal(2, _accounts.GetLastUsedAccount()!.InstallCredentials!.Identifier);

        _accounts.Delete(2);
        _accounts.Delete(7);
        Assert.Single(_accounts.GetAccounts()!);
        _accounts.DeleteAll();
        Assert.Null(_accounts.GetLastUsedAccount());
        Assert.False(_stored.HasKey(Key));

        _accounts.Save(Account(3, Morning));
        // A disposed store ignores writes and reads as null without throwing. The new store still
        // finds one account.
        _accounts.Dispose();
        _accounts.Save(Account(4, Morning));
        _accounts.DeleteAll();
        Assert.Null(_accounts.GetAccounts());
        Assert.Single(new AccountStorePreferences(_stored, "app").GetAccounts()!);
    }

    [Fact]
    public void ReadsWhatAnyVersionMayHaveWritten()
    {
        var written = Account(1, Morning);
        written.SetMetadata(new Dictionary<string, object?> { ["farm"] = "Old Mill", ["level"] = "3" });
        _accounts.Save(written);
        Assert.Equal(written, _accounts.GetLastUsedAccount());

        // The null element is skipped and the unknown property ignored. Metadata that is null
        // reads as empty, while missing metadata stays null. Only the second account has a token,
        // which makes it the last used.
        _stored.SetString(Key, """[null,{"later":{"a":[1]},"metadata":null},{"qis_token":{"token":"t","issued_at":"5"}}]""");
        Assert.Equal([0, null], _accounts.GetAccounts()!.Select(static account => account.Metadata?.Count));
        Assert.Equal("t", _accounts.GetLastUsedAccount()!.QisToken!.Token);

        // An object instead of a list makes the read throw, but the stored text is kept.
        _stored.SetString(Key, "{}");
        Assert.Throws<Quenza.Core.JsonUtil.ParseException>(_accounts.GetAccounts);
        Assert.Equal("{}", _stored.GetString(Key));
    }

    [Fact]
    public void KeepsOnlyTheNewestTokenForOtherApps()
    {
        var all = new SsoTokenStorePreferences(_stored, "app");
        var newest = new SingularSsoTokenStoreWrappingMultiple(all);
        all.Save(Token(1, Morning));
        all.Save(Token(2, Morning.AddHours(1)));
        Assert.Equal(Token(2, Morning.AddHours(1)), newest.Get());

        // Saving through the wrapper replaces both stored tokens, even though this one is older
        // than the newest of them.
        newest.Save(Token(3, Morning));
        Assert.Equal([Token(3, Morning)], all.Get()!);
        newest.Delete();
        Assert.Null(newest.Get());

        var off = new SingularSsoTokenStoreWrappingMultiple(new SsoTokenStoreFactory().CreateTokenStore(_stored, "app", disableSso: true));
        off.Save(Token(1, Morning));
        Assert.Null(off.Get());
        Assert.IsType<SsoTokenStorePreferences>(new SsoTokenStoreFactory().CreateTokenStore(_stored, "app", disableSso: false));
    }

    /// <summary>The name of the login method is part of a stored key.</summary>
    [Theory]
    [InlineData("Facebook", AuthenticationMethod.Facebook)]
    [InlineData("SignInWithApple", AuthenticationMethod.SignInWithApple)]
    [InlineData("SignInWithGoogle", AuthenticationMethod.SignInWithGoogle)]
    public void APlayerWhoHasSignedOutStaysSignedOut(string storedName, AuthenticationMethod method)
    {
        _stored.SetBool($"{Key}_left_{storedName}", true);
        Assert.True(_accounts.HasSignedOutOf(method));
    }

    private static AccountDetails Account(long installation, DateTime issued) => new()
    {
        InstallCredentials = new InstallCredentials(installation, "secret"),
        GameAccount = new GameAccount(true, 5, null, new Pid(installation + 100), false, default),
        QisToken = new QisToken("token", issued, issued.AddDays(1), null),
    };

    private static SsoTokenInfo Token(long user, DateTime issued) => new(
        new UserAccount { Id = new Qid(user) }, new SsoToken("token", issued, new HashSet<AuthenticationMethod> { AuthenticationMethod.Facebook }));
}
