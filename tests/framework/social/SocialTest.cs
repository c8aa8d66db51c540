using System.Reflection;
using Framework.Tests.Bridge;
using Nexo;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Facebook;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>Base class for tests of the social network service, using the simulated network and the embedded backend.</summary>
public abstract class SocialTest : BackendTest
{
    /// <summary>The ID of the player who signs in. The other IDs belong to her friends.</summary>
    protected const string AdaId = "1001";
    protected const string BrunoId = "1002";
    protected const string CleoId = "1003";

    protected SocialTest() => Network.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;

    protected static SimulatedNetwork Network => (SimulatedNetwork)PlatformServices.SocialNetwork;

    protected static IFacebookService Facebook => GetService<IFacebookService>();

    /// <summary>Whether the player has denied permission to track them, which limits the data that the game receives.</summary>
    protected bool IsTrackingDenied { get; set; }

    /// <summary>Starts the service as the game does. If the service is already running, the game restarts first.</summary>
    protected IFacebookService StartFacebook(params string[] permissions)
    {
        if (ServiceLocator.Instance.HasService<IFacebookService>())
        {
            RestartGame();
        }

        ServiceUtils.LoadMissingServices((typeof(IKRVNCoreComplianceService), () => new FakeTrackingConsent(this)));
        ServiceUtils.LoadMissingServices(
            (typeof(IFacebookService), () => new FacebookService(permissions, publishPermissions: null, disableLimitedLogin: false)));
        Facebook.Initialize();
        WaitFor(() => PlatformServices.SocialNetwork.IsInitialized);
        return Facebook;
    }

    protected void SignIn()
    {
        var result = "";
        Facebook.Login(() => result = "signed in", reason => result = $"{reason}");
        WaitFor(() => result != "");
        Assert.Equal("signed in", result);
    }

    /// <summary>Signs in another person on the same device.</summary>
    protected void SignInAs(string personId)
    {
        SelectPerson(personId);
        SignIn();
    }

    /// <summary>Sets the person whom the network signs in at the next login.</summary>
    protected static void SelectPerson(string personId) => Preferences.SetText("practice_network_person", personId);

    private sealed class FakeTrackingConsent(SocialTest test) : KRVNCoreComplianceService, IKRVNCoreComplianceService
    {
        void IService.Start()
        {
        }

        bool IKRVNCoreComplianceServiceAppleAppTracking.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted() => test.IsTrackingDenied;
    }
}

/// <summary>
/// Implements the interface <typeparamref name="T"/> with a single function, which receives the name and the arguments of each call.
/// </summary>
public class ScriptedFake<T> : DispatchProxy
    where T : class
{
    private Func<string, object?[], object?> _handleCall = null!;

    public static T CreateInstance(Func<string, object?[], object?> handleCall)
    {
        var instance = Create<T, ScriptedFake<T>>();
        ((ScriptedFake<T>)(object)instance)._handleCall = handleCall;
        return instance;
    }

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
    {
        var result = _handleCall(targetMethod!.Name, args ?? []);
        if (result != null)
        {
            return result;
        }

        // A null result stands for the default value.
        var type = targetMethod.ReturnType;
        return type.IsValueType && type != typeof(void) ? Activator.CreateInstance(type) : null;
    }
}
