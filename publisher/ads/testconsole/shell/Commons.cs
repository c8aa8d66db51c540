using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>What all parts of the test console share: its switches, and the way in which testers hear of something.</summary>
public static class Commons
{
    /// <summary>Where the ad engine keeps what the last banner has earned.</summary>
    public const string BannerRevenueDataKey = AdsRunnerBase.BannerRevenueKey;

    /// <summary>Where it keeps the same of the last ad that covered the game.</summary>
    public const string FullScreenRevenueDataKey = AdsRunnerBase.FullScreenRevenueKey;

    /// <summary>By this name the console is found.</summary>
    internal const string ConsoleName = "QADEDebugMenu";
    internal const float ToastSeconds = 3;

    static Commons() => ProcessState.OnReset(Reset);

    public enum DebugUIType
    {
        Toast = 0,
        Dialog = 1,
    }

    /// <summary>Whether what matters to automated tests waits for an answer.</summary>
    public static bool ShowAutomationDialog { get; set; } = true;

    public static bool UseSafeAreaForBanners { get; set; } = true;

    public static bool QadeSDKEnabled { get; set; } = true;

    /// <summary>Whether an ad ends when its panel is left.</summary>
    public static bool DestroyOnExitEnabled { get; set; } = true;

    public static bool LimitedLoginEnabled { get; set; } = true;

    /// <summary>Tells the tester something, as long as there is a console to tell it.</summary>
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

    /// <summary>The part of the console that tells testers something in one way.</summary>
    internal static T? Find<T>(T? known)
        where T : Component => known.Exists() ? known : Scene.FindAll<T>().Find(static found => found.Object.Name.Contains(ConsoleName, StringComparison.Ordinal));

    private static void Reset() =>
        ShowAutomationDialog = UseSafeAreaForBanners = QadeSDKEnabled = DestroyOnExitEnabled = LimitedLoginEnabled = true;
}
