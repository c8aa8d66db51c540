using Nexo;
using Outside;
using Outside.Phone;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>Provides the platform's information about the running application.</summary>
public interface IApplicationInfo
{
    string Version { get; }

    int BuildNumber { get; }

    string BundleIdentifier { get; }

    Environment Environment { get; }

    Mode RunMode { get; }

    string ApplicationId { get; }

    string CurrentLocale { get; }

    int ApplicationIconBadgeNumber { get; set; }

    bool iOSAppOnMac { get; }

    /// <summary>Overrides the environment of the backends that the program uses. Not possible in production builds.</summary>
    void SetEnvironment(Environment environment);
}

/// <summary>Default values for platforms that provide no information of their own.</summary>
public class DefaultApplicationInfo : IApplicationInfo
{
    public const string DefaultLocale = "en_US";
    private static readonly Logger Logger = Logger.Factory.Create<IApplicationInfo>();

    public virtual string Version => Application.Version;

    public virtual int BuildNumber => -1;

    public virtual string BundleIdentifier => Application.PackageId;

    public virtual Environment Environment => Environment.Production;

    public Mode RunMode => Mode.Production;

    public string ApplicationId => Settings.GetInstance().GetData(CoreConsts.Context.Name, CoreConsts.Context.KeyAppId) as string
        ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceParametersAreNotSetInContext,
            "Missing ApplicationId in context. Must be added using context name CoreConsts.Context.Name and key CoreConsts.Context.KeyAppId.");

    public virtual string CurrentLocale => DefaultLocale;

    /// <summary>Always 0, because the application's icon shows no number.</summary>
    public virtual int ApplicationIconBadgeNumber
    {
        get => 0;
        set { }
    }

    public virtual bool iOSAppOnMac => false;

    public void SetEnvironment(Environment environment) => Logger.Error(
        "PLEASE BE AWARE that trying to set Environment to: {0} in a production build. This should not happen.", environment);
}

/// <summary>
/// The application's information on Android, with the version code and the phone's locale, such as "de_DE". Both are read once.
/// </summary>
public class AndroidApplicationInfo : DefaultApplicationInfo
{
    public override int BuildNumber { get; } = Application.VersionCode;

    public override string CurrentLocale { get; } = FindLocale();

    private static string FindLocale()
    {
        try
        {
            var locale = PlatformServices.Java.GetClass("java.util.Locale").CallStatic<JavaObject>("getDefault")!;
            return $"{locale.Call<string>("getLanguage")}_{locale.Call<string>("getCountry")}";
        }
        catch (Exception)
        {
            return DefaultLocale;
        }
    }
}
