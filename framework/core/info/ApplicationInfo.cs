using Nexo;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>The name of the settings context that contains the application's ID, and the key of the ID.</summary>
public static class CoreConsts
{
    public static class Context
    {
        public const string Name = "ctx/common";
        public const string KeyAppId = "appid";
    }
}

/// <summary>Information about the running application.</summary>
public static class ApplicationInfo
{
    private static IApplicationInfo? _platformApplicationInfo;

    static ApplicationInfo() => StaticState.OnReset(static () => _platformApplicationInfo = null);

    public static string Version => Info.Version;

    public static int BuildNumber => Info.BuildNumber;

    public static string BundleIdentifier => Info.BundleIdentifier;

    public static Environment Environment => Info.Environment;

    public static Mode RunMode => Info.RunMode;

    public static string ApplicationId => Info.ApplicationId;

    public static string CurrentLocale => Info.CurrentLocale;

    public static int ApplicationIconBadgeNumber
    {
        get => Info.ApplicationIconBadgeNumber;
        set => Info.ApplicationIconBadgeNumber = value;
    }

    public static bool iOSAppOnMac => Info.iOSAppOnMac;

    private static IApplicationInfo Info => _platformApplicationInfo ??= new AndroidApplicationInfo();

    /// <summary>Replaces the information about the running application, to simulate another one.</summary>
    internal static void ReplaceApplicationInfo(IApplicationInfo info) => _platformApplicationInfo = info;

    public static void OverrideEnvironment(Environment environment) => Info.SetEnvironment(environment);
}
