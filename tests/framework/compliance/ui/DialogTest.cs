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

/// <summary>The dialogs as a player sees them, with all that happens written down.</summary>
public abstract class DialogTest : IDisposable
{
    protected DialogTest()
    {
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()));
        Texts = new Localization(Services, Phone);
        Texts.Initialize(null);
        Dialogs = new DialogManager(Texts, Phone, new Binding(Told));
        Dialogs.Initialize();
    }

    /// <summary>Those that texts need.</summary>
    protected static ComplianceServiceInternalProvider Services => new(
        null, null, Service<IPersistencyService>(), Service<IUserService>(), null!, null!, null!, null!, null!, null!, null!, null);

    protected static PallixUKAADCConfig Ages { get; } = PallixDataAbstract.FromAssigmentResult<PallixUKAADCConfig>(
        new PallixAssignment { Variables = new() { ["ranges"] = "[[0,12],[13,15],[16,17],[18,null]]" } });

    protected HeadlessHost Host { get; } = new();

    protected PhoneStandIn Phone { get; } = new();

    protected Localization Texts { get; }

    protected DialogManager Dialogs { get; }

    /// <summary>What callers and statistics were told, in its order.</summary>
    protected List<string> Told { get; } = [];

    public void Dispose()
    {
        ServiceLocator.Instance.Destroy();
        Host.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static T Service<T>() => ServiceLocator.Instance.GetService<T>();

    /// <summary>Taps what bears that text, after a look at it.</summary>
    protected void Tap(string caption)
    {
        Host.Run(0.5);
        Host.Tap(Seen().First(label => label.Text.Contains(caption, StringComparison.Ordinal)).Object);
        Host.RunFrames(2);
    }

    protected bool Sees(string text) => Seen().Any(label => label.Text.Contains(text, StringComparison.Ordinal));

    protected static IEnumerable<Label> Seen() =>
        SceneObject.Find("Compliance") is { ActiveInHierarchy: true } root ? root.GetAllInChildren<Label>() : [];

    protected sealed class PhoneStandIn : IPlatformLayer
    {
        public event EventHandler<LanguageResolveData>? OnSystemLanguageChanged;

        public bool IsOnline { get; set; } = true;

        public bool HasRoot { get; set; } = true;

        public string AppName => "Orchado";

        public LanguageResolveData? Language { get; private set; } = new(LocalizationNames.EN, true);

        public void Speak(LocalizationNames language, bool isKnown = true)
        {
            Language = new LanguageResolveData(language, isKnown);
            OnSystemLanguageChanged?.Invoke(null, Language.Value);
        }

        public void Initialize(Settings context)
        {
        }

        public IDialogRootViewController? LoadDialogRootView() => HasRoot ? DialogRootViewController.Load() : null;

        public bool TryLoadTextResource(string path, out string text)
        {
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

        public string GetSystemLanguage() => "English";
    }

    protected sealed class Notice(Func<PolicyChangeDialogLocalizationKeys, string?> getText) : TOSNoticeViewController
    {
        public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => getText(key);
    }

    private sealed class Binding(List<string> told) : IAnalyticsBinding
    {
        public void Track(string type, string step, string? legalVersion = null)
        {
        }

        public void TrackConsent(string screen, string step, string? status = null, string? accessType = null)
        {
        }

        public void TrackDialogOpened(IDialogBase dialog) => told.Add($"opened {Screen(dialog)}");

        public void TrackDialogDismissed(IDialogBase dialog) => told.Add($"closed {Screen(dialog)}");

        public void TrackAgeGate(string screen, string type, string? ageInput = null)
        {
        }

        /// <summary>Some dialogs have several screens.</summary>
        private static string? Screen(IDialogBase dialog) => dialog.View?.GetType().Name.Replace("View", "", StringComparison.Ordinal);
    }
}

/// <summary>A dialog of a test's own, which needs no view: it is what it builds.</summary>
public abstract class DialogAbstract<TResult> : DialogAbstract<NoView, NoOption, TResult>
    where TResult : struct, IDialogResult<TResult>
{
    public new Action<TResult>? OnResult { get; init; }

    public override IDialogView InitializeView()
    {
        Build().AddToScene();
        return default(NoView);
    }

    protected abstract UiBuilder Build();
}

public static class OwnDialogs
{
    public static void Enqueue<TDialog>(this DialogManager dialogs, TDialog dialog)
        where TDialog : DialogAbstract<Result>, new() =>
        dialogs.Enqueue<TDialog, Result>(NoOption.Default, dialog.OnResult);
}
