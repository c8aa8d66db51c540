/*
 * Connects the drop-down lists of the settings page to stored preferences and to the ad engine.
 * OnCreated selects the stored entries, attaches the change handlers and then initializes the
 * switches. A changed environment or mediator is saved by name and passed to the ad manager if
 * there is one, while the banner position goes to a static property that the banner panel reads.
 */
using Kit;
using Nexo;
using KnownEnvironment = Quenza.Ads.QAPEnvironment;
using KnownMediator = Quenza.Ads.MediatorType;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// Lets testers change the settings of the ad engine and the test console. All settings except the banner position are saved.
/// </summary>
public sealed partial class QADEUISettingsManager : Component
{
    private const string MediatorKey = "QADE.Mediator";
    private const string EnvironmentKey = "QADE.EnvironmentDropDownValue";
    /// <summary>
    /// The position of a name in this array is also its index in the drop-down list.
    /// </summary>
    private static readonly string[] Environments = Enum.GetNames<KnownEnvironment>();
    private static readonly string[] Mediators =
        Array.FindAll(Enum.GetNames<KnownMediator>(), static name => name != nameof(KnownMediator.unknown));

    private DropDown _environmentDropDown = null!;
    private DropDown _mediatorDropDown = null!;
    private DropDown _bannerPositionDropDown = null!;

    /// <summary>
    /// Drops the subscribers of the static event, which would otherwise be kept alive by it across
    /// a reset.
    /// </summary>
    static QADEUISettingsManager() => StaticState.OnReset(static () => OnLimitedLoginToggled = null);

    public static event EventHandler? OnLimitedLoginToggled;

    /// <summary>The index of the stored environment in the drop-down list, or -1 if the list does not contain it.</summary>
    public int QAPEnvironment => Array.IndexOf(Environments, StoredEnvironment);

    /// <summary>The index of the stored mediator in the drop-down list, or -1 if the list does not contain it.</summary>
    public int MediatorType => Array.FindIndex(Mediators, static name => name.Equals(StoredMediator, StringComparison.OrdinalIgnoreCase));

    private static QADEManager? Ads => QADEManager.Instance;

    private static string StoredEnvironment => Preferences.GetText(EnvironmentKey, $"{KnownEnvironment.production}");

    private static string StoredMediator => Preferences.GetText(MediatorKey, $"{KnownMediator.gam}");

    /// <summary>
    /// The match is case-sensitive, and an unknown name throws an exception.
    /// </summary>
    public static KnownEnvironment EnvironmentFromString(string text) => Enum.Parse<KnownEnvironment>(text);

    /// <summary>
    /// Lower-casing comes first because the parse is case-sensitive: "GAM" becomes "gam", which
    /// matches the enum member.
    /// </summary>
    public static KnownMediator MediatorFromString(string text) => Enum.Parse<KnownMediator>(text.ToLowerInvariant());

    protected override void OnCreated()
    {
        // The selections are made before the handlers are attached, so opening the page does not
        // save a preference or show a toast.
        _environmentDropDown.SelectedIndex = QAPEnvironment;
        _mediatorDropDown.SelectedIndex = MediatorType;
        _bannerPositionDropDown.SelectedIndex = (int)QADEUIBannerManager.BannerPosition;

        _environmentDropDown.Changed += OnEnvironmentChanged;
        _mediatorDropDown.Changed += OnMediatorChanged;
        // The choice lives in the static property alone, and applies to banners created afterwards
        // without coordinates.
        _bannerPositionDropDown.Changed += static index => QADEUIBannerManager.BannerPosition = (BannerPosition)index;
        foreach (var setting in _switches)
        {
            setting.Initialize();
        }
    }

    private static void OnEnvironmentChanged(int index)
    {
        var environmentName = Environments[index];
        Preferences.SetText(EnvironmentKey, environmentName);
        Preferences.SaveSoon();
        // The name comes from the enum's own list, so parsing it cannot fail. Without a manager
        // the stored value is still picked up by SetSettingsFromPrefs.
        Ads?.SetEnvironment(EnvironmentFromString(environmentName));
        Toast($"Environment changed to {environmentName}");
    }

    private void OnMediatorChanged(int index)
    {
        // Inside this class MediatorType is the index property, not the enum, which is why the
        // enum has an alias. Choosing the stored entry again neither saves nor shows a toast.
        if (index == MediatorType)
        {
            return;
        }

        var mediatorName = $"{(KnownMediator)index}";
        Preferences.SetText(MediatorKey, mediatorName);
        Preferences.SaveSoon();
        Ads?.SetDefaultMediator((Mediator)index);
        Toast($"Mediator changed to {mediatorName}. Restart the app to use the new mediator.");
    }

    private static void Toast(string text) => Commons.ShowDebugUI(Commons.DebugUIType.Toast, text);
}
