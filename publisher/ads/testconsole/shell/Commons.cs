using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Provides the test console's settings, and methods that show messages to testers.</summary>
public static class Commons
{
    /// <summary>The preference key for the revenue of the last banner.</summary>
    public const string BannerRevenueDataKey = AdsRunnerBase.BannerRevenueKey;

    /// <summary>The preference key for the revenue of the last full-screen ad.</summary>
    public const string FullScreenRevenueDataKey = AdsRunnerBase.FullScreenRevenueKey;

    /// <summary>The name of the console's scene object, which is used to find the console.</summary>
    internal const string ConsoleName = "QADEDebugMenu";
    internal const float ToastSeconds = 3;

    static Commons() => StaticState.OnReset(Reset);

    /// <summary>How a message is shown to testers.</summary>
    public enum DebugUIType
    {
        Toast = 0,
        Dialog = 1,
    }

    /// <summary>Whether messages for automated tests are dialogs instead of toasts.</summary>
    public static bool ShowAutomationDialog { get; set; } = true;

    public static bool UseSafeAreaForBanners { get; set; } = true;

    public static bool QadeSDKEnabled { get; set; } = true;

    /// <summary>Whether an ad is destroyed when its panel is closed.</summary>
    public static bool DestroyOnExitEnabled { get; set; } = true;

    public static bool LimitedLoginEnabled { get; set; } = true;

    /// <summary>Shows a message to the tester. Does nothing if there is no console.</summary>
    public static void ShowDebugUI(DebugUIType debugUIType, string message)
    {
        if (debugUIType == DebugUIType.Dialog)
        {
            UIDialogManager.Instance?.ShowDialog(message, isDismissible: true);
        }
        else
        {
            UIToastManager.Instance?.Toast(message, ToastSeconds);
        }
    }

    public static DebugUIType GetAutomationUIType()
    {
        AdLogger.Info($"In ShowAutomationDialog Value: {(ShowAutomationDialog ? " true " : " false ")}");
        return ShowAutomationDialog ? DebugUIType.Dialog : DebugUIType.Toast;
    }

    /// <summary>Returns the console's component of type <typeparamref name="T"/>, or null if there is no console.</summary>
    internal static T? FindInConsole<T>(T? cachedComponent)
        where T : Component
    {
        if (cachedComponent.Exists())
        {
            return cachedComponent;
        }

        return Scene.FindAll<T>().Find(static component => component.Object.Name.Contains(ConsoleName, StringComparison.Ordinal));
    }

    private static void Reset()
    {
        ShowAutomationDialog = true;
        UseSafeAreaForBanners = true;
        QadeSDKEnabled = true;
        DestroyOnExitEnabled = true;
        LimitedLoginEnabled = true;
    }
}
