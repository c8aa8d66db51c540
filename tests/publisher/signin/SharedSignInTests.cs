/*
 * Checks the token store for Android against a fake Java plugin that runs inside the test. The
 * constructor registers the fake under the class name that the store looks up and then obtains the
 * store from its factory. Each store operation ends in Controller.Invoke, which records the call,
 * so tests can compare both what the store returns and what it asked of the phone.
 */
using Outside;
using Outside.Phone;
using Publisher.Tests.Kernel;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core.NexoUtil;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Xunit;

namespace Publisher.Tests.SignIn;

/// <summary>Tests how the publisher's apps share sign-in tokens on a phone.</summary>
public sealed class SharedSignInTests : PublisherTestBase
{
    private readonly FakeSsoPlugin _plugin = new();

    private readonly SsoTokenStoreAndroid _store;

    public SharedSignInTests()
    {
        // Must come before the factory call, so that the plugin can be found when the store is
        // created. The type check below fails each test early if the factory picks another kind of
        // store.
        PlatformServices.Java.Register("com.quenza.sso.SsoControllerNexo", _plugin);
        _store = Assert.IsType<SsoTokenStoreAndroid>(
            new SsoTokenStoreFactory().CreateTokenStore(new NexoPreferences(), "app", disableSso: false));
    }

    [Fact]
    public void TokensAreStoredOnThePhone()
    {
        _store.Save(CreateTokenOfUser(1));
        _store.Save(CreateTokenOfUser(2));
        // The expected tokens are built anew, so this compares contents and order, not references.
        Assert.Equal([CreateTokenOfUser(1), CreateTokenOfUser(2)], _store.Get()!);

        const long OtherUser = 7;
        _store.Delete(new Qid(OtherUser));
        _store.DeleteAll();
        Assert.Equal(["save", "save", "get", "delete 7", "deleteAll"], _plugin.Calls);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void DamagedTokensAreLoggedAndSkipped()
    {
        _store.Save(CreateTokenOfUser(1));
        // Cut-off JSON, placed past the store. Get must still return the readable token and log
        // the other one instead of failing as a whole.
        _plugin.StoredTokens.Add("{\"user_account\":");
        Assert.Equal([CreateTokenOfUser(1)], _store.Get()!);
        Assert.Contains("native operation failed during Get", string.Concat(LoggedMessages), StringComparison.Ordinal);
    }

    [Fact]
    public void ErrorsOfThePhoneAreLogged()
    {
        _plugin.IsFailing = true;
        // The plugin throws here, and the test passes only if the store catches that and logs it.
        _store.DeleteAll();
        Assert.Contains("native operation failed during DeleteAll", string.Concat(LoggedMessages), StringComparison.Ordinal);
    }

    [Fact]
    public void ADisposedStoreDoesNotCallThePlugin()
    {
        _store.Dispose();
        _store.Save(CreateTokenOfUser(3));
        _store.DeleteAll();
        // Null, not an empty list, marks a store that can no longer be read. "close" comes from
        // Dispose and is the only call that gets through.
        Assert.Null(_store.Get());
        Assert.Equal(["close"], _plugin.Calls);
    }

    /// <summary>
    /// Everything except the user id is fixed, so two tokens made with the same number are equal.
    /// </summary>
    private static SsoTokenInfo CreateTokenOfUser(long user) => new(
        new UserAccount { Id = new Qid(user) },
        new SsoToken("token", DateTime.UnixEpoch, new HashSet<AuthenticationMethod> { AuthenticationMethod.Facebook }));

    /// <summary>Simulates the plugin that stores the tokens on the phone, and records its calls.</summary>
    private sealed class FakeSsoPlugin : JavaClass
    {
        public List<string> StoredTokens { get; } = [];

        public List<string> Calls { get; } = [];

        public bool IsFailing { get; set; }

        /// <summary>
        /// The controller writes to the lists of this plugin, so the calls stay visible to the test
        /// however many objects are created.
        /// </summary>
        public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments) => new Controller(this);

        private sealed class Controller(FakeSsoPlugin plugIn) : JavaObject
        {
            public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
            {
                // Recorded before the failure check, so failing calls count too. A user id is
                // added when it is the sole argument, as in "delete 7".
                plugIn.Calls.Add(arguments is [long user] ? $"{method} {user}" : method);
                if (plugIn.IsFailing)
                {
                    throw new JavaException("The phone is out of order.");
                }

                // A lone text argument is taken for a token to store. Deletions are only recorded
                // and leave StoredTokens as it is.
                if (arguments is [string text])
                {
                    plugIn.StoredTokens.Add(text);
                }

                return method == "get" ? plugIn.StoredTokens.ToArray() : JavaValue.None;
            }
        }
    }
}
