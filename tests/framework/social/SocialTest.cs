using System.Reflection;
using Framework.Tests.Bridge;
using Outside;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Facebook;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Social;

/// <summary>The social network of the game, with the practice network and its servers behind it.</summary>
public abstract class SocialTest : BridgeTest
{
    protected SocialTest() => Practice.LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;

    protected static SimulatedNetwork Practice => (SimulatedNetwork)PlatformServices.SocialNetwork;

    protected static IFacebookService Facebook => Service<IFacebookService>();

    protected bool IsTrackingDenied { get; set; }

    /// <summary>Starts the service as the game does, after a restart if it ran before.</summary>
    protected IFacebookService Begin(params string[] permissions)
    {
        if (ServiceLocator.Instance.HasService<IFacebookService>())
        {
            Restart();
        }

        ServiceUtils.LoadMissingServices((typeof(IKRVNCoreComplianceService), () => new Compliance(this)));
        ServiceUtils.LoadMissingServices((typeof(IFacebookService), () => new FacebookService(permissions, null, false)));
        Facebook.Initialize();
        Await(() => PlatformServices.SocialNetwork.IsInitialized);
        return Facebook;
    }

    protected void SignIn()
    {
        var end = "";
        Facebook.Login(() => end = "signed in", reason => end = $"{reason}");
        Await(() => end != "");
        Xunit.Assert.Equal("signed in", end);
    }

    private sealed class Compliance(SocialTest test) : KRVNCoreComplianceService, IKRVNCoreComplianceService
    {
        void IService.Start()
        {
        }

        bool IKRVNCoreComplianceServiceAppleAppTracking.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted() => test.IsTrackingDenied;
    }
}

/// <summary>Does what a test says whenever an operation is called.</summary>
public class Scripted<T> : DispatchProxy
    where T : class
{
    private Func<string, object?[], object?> _script = null!;

    public static T As(Func<string, object?[], object?> script)
    {
        var made = Create<T, Scripted<T>>();
        ((Scripted<T>)(object)made)._script = script;
        return made;
    }

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args) =>
        _script(targetMethod!.Name, args ?? []) ?? (targetMethod.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null);
}
