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

/// <summary>A phone on which the publisher's apps share who is signed in.</summary>
public sealed class SharedSignInTests : KernelTest
{
    private readonly PlugIn _plugIn = new();

    public SharedSignInTests() => PlatformServices.Java.Register("com.quenza.sso.SsoControllerNexo", _plugIn);

    [Fact]
    public void TokensLieWithThePhoneAndItsFaultsReachNobody()
    {
        var store = Assert.IsType<SsoTokenStoreAndroid>(new SsoTokenStoreFactory().CreateTokenStore(new NexoPreferences(), "app", disableSso: false));
        store.Save(Token(1));
        store.Save(Token(2));
        _plugIn.Texts.Add("{\"user_account\":");
        Assert.Equal([Token(1), Token(2)], store.Get()!);
        Assert.Contains("native operation failed during Get", string.Concat(Logged), StringComparison.Ordinal);

        store.Delete(new Qid(7));
        _plugIn.IsBroken = true;
        store.DeleteAll();
        Assert.Contains("native operation failed during DeleteAll", string.Concat(Logged), StringComparison.Ordinal);

        _plugIn.IsBroken = false;
        store.Dispose();
        store.Save(Token(3));
        store.DeleteAll();
        Assert.Null(store.Get());
        Assert.Equal(["save", "save", "get", "delete 7", "deleteAll", "close"], _plugIn.Calls);
    }

    private static SsoTokenInfo Token(long user) => new(
        new UserAccount { Id = new Qid(user) },
        new SsoToken("token", DateTime.UnixEpoch, new HashSet<AuthenticationMethod> { AuthenticationMethod.Facebook }));

    /// <summary>Keeps the texts that it is given.</summary>
    private sealed class PlugIn : JavaClass
    {
        public List<string> Texts { get; } = [];

        public List<string> Calls { get; } = [];

        public bool IsBroken { get; set; }

        public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments) => new Controller(this);

        private sealed class Controller(PlugIn plugIn) : JavaObject
        {
            public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
            {
                plugIn.Calls.Add(arguments is [long user] ? $"{method} {user}" : method);
                if (plugIn.IsBroken)
                {
                    throw new JavaException("The phone is out of order.");
                }

                if (arguments is [string text])
                {
                    plugIn.Texts.Add(text);
                }

                return method == "get" ? plugIn.Texts.ToArray() : JavaValue.None;
            }
        }
    }
}
