/*
 * Builds the environment in which a dialog test runs: a simulated host, a fake platform, localised
 * texts and a dialog manager whose analytics go to a list. The constructor registers the services
 * before it creates the texts, and the texts before the manager, because each step uses the
 * previous one. Tests then add dialogs and move time forward with Tap and WaitForDialogs. Dispose
 * clears the shared service locator, so that the next test starts with its own services. Base
 * types for dialogs made by tests follow at the end.
 */
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Framework.Tests.Compliance.UI;

/// <summary>Shows the compliance dialogs and records their results and analytics events.</summary>
public abstract class DialogTest : IDisposable
{
    /// <summary>The time that a dialog needs to open or close.</summary>
    protected const double DialogAnimationSeconds = 0.5;

    /// <summary>
    /// The property initialisers run before this body, so Host, Platform and RecordedEvents already
    /// exist here.
    /// </summary>
    protected DialogTest()
    {
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        Texts = new Localization(ServiceProvider, Platform);
        Texts.Initialize(null);
        // The analytics receive the same list that tests write their results to. This is what
        // makes the order of results and events comparable.
        Dialogs = new DialogManager(Texts, Platform, new RecordingAnalytics(RecordedEvents));
        // Requires a dialog root and throws without one. The fake platform provides it unless a
        // test sets HasDialogRoot to false.
        Dialogs.Initialize();
    }

    /// <summary>Provides the services that localised texts need.</summary>
    protected static ComplianceServiceInternalProvider ServiceProvider => new(
        null, null, GetService<IPersistencyService>(), GetService<IUserService>(), null!, null!, null!, null!, null!, null!, null!, null);

    /// <summary>
    /// Each pair holds the lowest and the highest age of an option, and null means no upper limit.
    /// The dialog shows [0,12] as "0-12" and [18,null] as "18+".
    /// </summary>
    protected static PallixUKAADCConfig AgeRanges { get; } = PallixDataAbstract.FromAssigmentResult<PallixUKAADCConfig>(
        new PallixAssignment { Variables = new() { ["ranges"] = "[[0,12],[13,15],[16,17],[18,null]]" } });

    protected HeadlessHost Host { get; } = new();

    protected FakePlatform Platform { get; } = new();

    protected Localization Texts { get; }

    protected DialogManager Dialogs { get; }

    /// <summary>The results and analytics events of the dialogs, in order.</summary>
    protected List<string> RecordedEvents { get; } = [];

    /// <summary>The recorded events without the first one, which says that a dialog has opened.</summary>
    protected List<string> EventsAfterOpening => RecordedEvents[1..];

    public void Dispose()
    {
        // The locator is a shared instance that outlives the test object, so its services have to
        // be removed here.
        ServiceLocator.Instance.Destroy();
        Host.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static T GetService<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>Runs the few frames in which dialogs open, close and report their results.</summary>
    protected void WaitForDialogs() => Host.RunFrames(6);

    /// <summary>Taps the label that contains the given text, after its dialog has opened.</summary>
    protected void Tap(string caption)
    {
        // Dialogs need this time to open. The search then takes the first label that contains the
        // caption, and throws if there is none. Case matters, and a part of a word is enough: "ON"
        // would also match "CONTINUE".
        Host.Run(DialogAnimationSeconds);
        Host.Tap(GetVisibleLabels().First(label => label.Text.Contains(caption, StringComparison.Ordinal)).Object);
        Host.RunFrames(2);
    }

    protected bool IsTextVisible(string text) => GetVisibleLabels().Any(label => label.Text.Contains(text, StringComparison.Ordinal));

    /// <summary>
    /// Returns an empty sequence if the root is missing or inactive, so callers need no check after
    /// the last dialog has closed.
    /// </summary>
    protected static IEnumerable<Label> GetVisibleLabels() =>
        SceneObject.Find("Compliance") is { ActiveInHierarchy: true } root ? root.GetAllInChildren<Label>() : [];

    /// <summary>
    /// Replaces the platform with values that a test can change: the connection, the dialog root
    /// and the language. Opening addresses and quitting do nothing.
    /// </summary>
    protected sealed class FakePlatform : IPlatformLayer
    {
        public event EventHandler<LanguageResolveData>? OnSystemLanguageChanged;

        public bool IsOnline { get; set; } = true;

        public bool HasDialogRoot { get; set; } = true;

        public string AppName => "Orchado";

        public LanguageResolveData? Language { get; private set; } = new(LocalizationNames.EN, true);

        public void SetLanguage(LocalizationNames language, bool isKnown = true)
        {
            // The property is set before the event is raised, so a listener that reads it sees the
            // new language.
            Language = new LanguageResolveData(language, isKnown);
            OnSystemLanguageChanged?.Invoke(null, Language.Value);
        }

        public void Initialize(Settings context)
        {
        }

        /// <summary>
        /// Returning null simulates a scene without a dialog root.
        /// </summary>
        public IDialogRootViewController? LoadDialogRootView() => HasDialogRoot ? DialogRootViewController.Load() : null;

        public bool TryLoadTextResource(string path, out string text)
        {
            // Reports that no resource exists, whatever the path, so no text can come from the
            // platform.
            text = "";
            return false;
        }

        public bool IsInternetReachable() => IsOnline;

        public void OpenURL(string url)
        {
        }

        public void Quit()
        {
        }

        /// <summary>
        /// This value is constant and does not follow SetLanguage.
        /// </summary>
        public string GetSystemLanguage() => "English";
    }

    /// <summary>
    /// Takes its texts from a function. A test can return null to leave a text out, or throw to
    /// simulate a notice that cannot be shown.
    /// </summary>
    protected sealed class TestNotice(Func<PolicyChangeDialogLocalizationKeys, string?> getText) : TOSNoticeViewController
    {
        public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => getText(key);
    }

    /// <summary>
    /// Records just the opening and closing of dialogs. The other methods stay empty, because tests
    /// compare complete lists and further entries would break them.
    /// </summary>
    private sealed class RecordingAnalytics(List<string> events) : IAnalyticsBinding
    {
        public void Track(string type, string step, string? legalVersion = null)
        {
        }

        public void TrackConsent(string screen, string step, string? status = null, string? accessType = null)
        {
        }

        /// <summary>
        /// The name comes from the type of the view without "View", so a view type named
        /// TOSDialogView would give "opened TOSDialog".
        /// </summary>
        public void TrackDialogOpened(IDialogBase dialog) => events.Add($"opened {GetScreenName(dialog)}");

        public void TrackDialogDismissed(IDialogBase dialog) => events.Add($"closed {GetScreenName(dialog)}");

        public void TrackAgeGate(string screen, string type, string? ageInput = null)
        {
        }

        /// <summary>Returns the name of the dialog's current screen. Some dialogs have several.</summary>
        private static string? GetScreenName(IDialogBase dialog) =>
            dialog.View?.GetType().Name.Replace("View", "", StringComparison.Ordinal);
    }
}

/// <summary>Base class of dialogs that are defined by a test. They build their scene objects themselves and need no view.</summary>
public abstract class TestDialog<TResult> : DialogAbstract<NoView, NoOption, TResult>
    where TResult : struct, IDialogResult<TResult>
{
    /// <summary>
    /// Hides the member of the base class, so that a test can set the callback in an object
    /// initialiser.
    /// </summary>
    public new Action<TResult>? OnResult { get; init; }

    public override IDialogView InitializeView()
    {
        // If Build throws, the exception leaves here before anything has been added to the scene.
        Build().AddToScene();
        return default(NoView);
    }

    protected abstract UiBuilder Build();
}

public static class TestDialogExtensions
{
    /// <summary>
    /// The given dialog merely carries its type and its callback. The instance itself is not passed
    /// on, so other state set on it has no effect on the dialog that opens.
    /// </summary>
    public static void Enqueue<TDialog>(this DialogManager dialogs, TDialog dialog)
        where TDialog : TestDialog<Result>, new() =>
        dialogs.Enqueue<TDialog, Result>(NoOption.Default, dialog.OnResult);
}
