using Nexo;
using Outside;
using Outside.Phone;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>What a platform says of the running application.</summary>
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

    /// <summary>Refused in a released program.</summary>
    void SetEnvironment(Environment environment);
}

/// <summary>What holds wherever the platform has nothing better to say.</summary>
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

    /// <summary>No number is shown on the icon.</summary>
    public virtual int ApplicationIconBadgeNumber
    {
        get => 0;
        set { }
    }

    public virtual bool iOSAppOnMac => false;

    public void SetEnvironment(Environment environment) => Logger.Error(
        "PLEASE BE AWARE that trying to set Environment to: {0} in a production build. This should not happen.", environment);
}

/// <summary>Adds the version's number and the phone's locale, such as "de_DE", both read once.</summary>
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
