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

    public SharedSignInTests() => PlatformServices.Java.Register("com.quenza.sso.SsoControllerNexo", _plugin);

    [Fact]
    public void TokensAreStoredOnThePhoneAndItsErrorsAreLogged()
    {
        var store = Assert.IsType<SsoTokenStoreAndroid>(
            new SsoTokenStoreFactory().CreateTokenStore(new NexoPreferences(), "app", disableSso: false));
        store.Save(CreateToken(1));
        store.Save(CreateToken(2));
        _plugin.StoredTokens.Add("{\"user_account\":");
        Assert.Equal([CreateToken(1), CreateToken(2)], store.Get()!);
        Assert.Contains("native operation failed during Get", string.Concat(LoggedMessages), StringComparison.Ordinal);

        store.Delete(new Qid(7));
        _plugin.IsFailing = true;
        store.DeleteAll();
        Assert.Contains("native operation failed during DeleteAll", string.Concat(LoggedMessages), StringComparison.Ordinal);

        _plugin.IsFailing = false;
        store.Dispose();
        store.Save(CreateToken(3));
        store.DeleteAll();
        Assert.Null(store.Get());
        Assert.Equal(["save", "save", "get", "delete 7", "deleteAll", "close"], _plugin.Calls);
    }

    private static SsoTokenInfo CreateToken(long user) => new(
        new UserAccount { Id = new Qid(user) },
        new SsoToken("token", DateTime.UnixEpoch, new HashSet<AuthenticationMethod> { AuthenticationMethod.Facebook }));

    /// <summary>Simulates the plugin that stores the tokens on the phone, and records its calls.</summary>
    private sealed class FakeSsoPlugin : JavaClass
    {
        public List<string> StoredTokens { get; } = [];

        public List<string> Calls { get; } = [];

        public bool IsFailing { get; set; }

        public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments) => new Controller(this);

        private sealed class Controller(FakeSsoPlugin plugIn) : JavaObject
        {
            public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
            {
                plugIn.Calls.Add(arguments is [long user] ? $"{method} {user}" : method);
                if (plugIn.IsFailing)
                {
                    throw new JavaException("The phone is out of order.");
                }

                if (arguments is [string text])
                {
                    plugIn.StoredTokens.Add(text);
                }

                return method == "get" ? plugIn.StoredTokens.ToArray() : JavaValue.None;
            }
        }
    }
}
