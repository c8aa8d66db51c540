using Nexo;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.Infra;

public static class CoreConsts
{
    public static class Context
    {
        public const string Name = "ctx/common";
        public const string KeyAppId = "appid";
    }
}

/// <summary>What the running application is. Its environment cannot be changed in a released program.</summary>
public static class ApplicationInfo
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(ApplicationInfo));

    public static string Version => Application.Version;

    public static int BuildNumber => Application.VersionCode;

    public static string BundleIdentifier => Application.PackageId;

    public static Environment Environment => Environment.Production;

    public static Mode RunMode => Mode.Production;

    public static string ApplicationId => Settings.GetInstance().GetData(CoreConsts.Context.Name, CoreConsts.Context.KeyAppId) as string
        ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceParametersAreNotSetInContext,
            "Missing ApplicationId in context. Must be added using context name CoreConsts.Context.Name and key CoreConsts.Context.KeyAppId.");

    /// <summary>Language and country of the system, such as "de_DE".</summary>
    public static string CurrentLocale => $"{Device.Language}_{Device.Country}";

    /// <summary>This platform shows no number on the icon.</summary>
    public static int ApplicationIconBadgeNumber
    {
        get => 0;
        set { }
    }

    public static bool iOSAppOnMac => false;

    public static void OverrideEnvironment(Environment environment) => Logger.Error(
        "PLEASE BE AWARE that trying to set Environment to: {0} in a production build. This should not happen.", environment);
}

public static class DeviceInfo
{
    private const float TabletInches = 6;

    public static string Model => Device.Model;

    public static Platform Platform => Platform.Android;

    public static Platform PlatformForRestRequests => Platform.Android;

    public static Platform PlatformForBuild => Platform.Android;

    public static bool IsPhoneX() => false;

    public static bool IsTablet() => IsTablet(Screen.Width, Screen.Height, Screen.Dpi);

    /// <summary>Whether a screen's diagonal is longer than six inches; an unknown density counts as 96.</summary>
    public static bool IsTablet(int width, int height, float dpi) =>
        MathF.Sqrt(((float)width * width) + ((float)height * height)) / (dpi == 0 ? 96 : dpi) > TabletInches;
}
