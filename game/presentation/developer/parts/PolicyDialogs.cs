/*
 * Offers named actions that each queue one compliance dialog with example input and report its
 * result or its closing in the console. The dialogs share one context, consisting of a dialog
 * manager, its texts and a policy notice, which is created when the first of them is opened.
 * ShowLocation takes another path: it sets up an adapter of its own and waits for the location.
 * Both paths need the game's services to be registered in the service locator beforehand.
 */
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>Opens each policy dialog for inspection. The player's choices in these dialogs have no effect.</summary>
internal sealed class PolicyDialogs
{
    private const string ExampleEmail = "anna@farm.example";

    /// <summary>The waiting time that the dialog for players who are too young displays, in seconds.</summary>
    private const int AgeGateSeconds = 10;
    /// <summary>
    /// Counted from the moment the loading dialog opens, not from when it is queued.
    /// </summary>
    private const float LoadingSeconds = 3;
    /// <summary>
    /// Built from a handwritten assignment, so that the age dialog does not depend on a downloaded
    /// one. Each pair holds the lowest and the highest age of a range: 13 to 15 follows 0 to 12
    /// without a gap, and null leaves the range from 18 open at the top.
    /// </summary>
    private static readonly PallixUKAADCConfig AgeRanges = PallixDataAbstract.FromAssigmentResult<PallixUKAADCConfig>(
        new PallixAssignment { Variables = new() { [PallixUKAADCConfig.KeyRanges] = "[[0,12],[13,15],[16,17],[18,null]]" } });

    /// <summary>
    /// Delayed until a dialog is opened, because CreateContext needs the registered services. If it
    /// throws, Lazy keeps the exception and throws it again at each later access.
    /// </summary>
    private readonly Lazy<DialogContext> _context = new(CreateContext);

    /// <summary>
    /// Each read builds a new list, but the actions touch Dialogs only when they run, so listing
    /// the names does not create the context.
    /// </summary>
    public IReadOnlyList<(string Name, Action Open)> All =>
    [
        ("Terms", () => Dialogs.EnqueueTOSDialog(false, ShowResult)),
        ("New terms", () => Dialogs.EnqueueTOSDialog(true, ShowResult)),
        ("Age", () => Dialogs.EnqueueAgeSelectionDialog(AgeRanges, ShowResult, true)),
        ("Too young", OpenAgeGate),
        ("Consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, ShowResult, allowDeny: true)),
        ("Change consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, ShowResult, allowDeny: false)),
        ("Sale of data", () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Accept, ShowResult)),
        ("Videos", () => Dialogs.EnqueueVPPADialog(ShowResult)),
        ("Privacy menu", () => Dialogs.EnqueuePrivacySettingsDialog(true, true, ConsentStatus.NoResponse, ShowResult, true)),
        ("Access data", () => Dialogs.EnqueueShowPersonalDataDialog(false, ShowResult, ShowClosed)),
        ("Confirm access", () => Dialogs.EnqueueShowPersonalDataConfirmationDialog(ExampleEmail, false, ShowResult, ShowClosed)),
        ("Data sent", () => Dialogs.EnqueueShowPersonalDataSuccessDialog(ShowClosed)),
        ("Delete data", () => Dialogs.EnqueueDeletePersonalDataDialog(ShowResult, ShowClosed)),
        ("Confirm deletion", () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(ShowResult, ShowClosed)),
        ("Data deleted", () => Dialogs.EnqueueDeletePersonalDataSuccessDialog(ShowClosed)),
        ("New policy", () => Dialogs.EnqueuePolicyChangeDialog(_context.Value.Notice, null, null, ShowClosed)),
        ("End of the game", () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(GetSunsetText), ShowResult)),
        ("Error", () => Dialogs.EnqueueErrorDialog(ErrorType.Default, ShowClosed)),
        ("No connection", () => Dialogs.EnqueueErrorDialog(ErrorType.ConnectionError, ShowClosed)),
        ("Loading", ShowLoading),
    ];

    /// <summary>
    /// Creates a new provider at each read, so the dialog context and each location lookup get
    /// their own. The arguments are matched by position, so their order must follow the
    /// constructor.
    /// </summary>
    private static ComplianceServiceInternalProvider Services => new(
        null,
        Settings.GetInstance(),
        GetService<IPersistencyService>(),
        GetService<IUserService>(),
        GameServices.GetAnalytics(),
        GetService<IKRVNCoreComplianceService>(),
        ServiceUtils.LoadDependency<ICMPService, CMPService>(),
        GetService<IQidService>(),
        GetService<IQApiService>(),
        GetService<IQdkService>(),
        GetService<IPallixPrefetchService>(),
        Instruments: null);

    /// <summary>
    /// The first read creates the whole context.
    /// </summary>
    private DialogManager Dialogs => _context.Value.Dialogs;

    /// <summary>Looks up the player's country and region and shows them in the console.</summary>
    public void ShowLocation()
    {
        var adapter = ComplianceFactory.CreatePreInitializationAdapter();
        adapter.SetPlatformLayer(ComplianceFactory.CreatePlatformLayer());
        adapter.SetServiceProvider(Services);
        // Registered before Initialize, so that the callback is in place whenever the location
        // arrives. A null location means that it is unknown.
        adapter.WhenLocation(static location => DeveloperPanel.ShowMessage(
            location is { } known ? $"The player is in {known.CountryCode}, {known.Region}." : "The player's location is unknown."));
        adapter.Initialize(null);
    }

    private static T GetService<T>() => ServiceLocator.Instance.GetService<T>();

    private static DialogContext CreateContext()
    {
        // The order matters: the texts need the platform layer, and the dialog manager and the
        // notice need the texts. Each object is initialized before the next one receives it.
        var platform = ComplianceFactory.CreatePlatformLayer();
        platform.Initialize(Settings.GetInstance());
        var texts = new Localization(Services, platform);
        texts.Initialize(null);
        var dialogs = new DialogManager(texts, platform, ComplianceFactory.CreateAnalyticsBinding(GameServices.GetAnalytics()));
        dialogs.Initialize();
        var notice = new PolicyChangeNotice();
        notice.Initialize(texts);
        return new DialogContext(dialogs, texts, notice);
    }

    /// <summary>
    /// Generic, so that one method fits the callbacks of dialogs with different result types. The
    /// result is only displayed, not stored.
    /// </summary>
    private static void ShowResult<T>(T result) => DeveloperPanel.ShowMessage($"The result of the dialog is {result}.");

    private static void ShowClosed() => DeveloperPanel.ShowMessage("The dialog was closed.");

    private void OpenAgeGate()
    {
        // The dialog takes an absolute end time in Unix seconds, not a duration: opened at 1000,
        // it gets 1010. The time is fixed when the dialog is queued, so waiting behind another
        // dialog uses up part of it.
        var endTime = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds() + AgeGateSeconds;
        Dialogs.EnqueueHardAgeGateDialog(GetService<IUserService>().GetUserId(), endTime, ShowResult, true);
    }

    private string? GetSunsetText(SunsetDialogLocalizationKeys key)
    {
        var texts = _context.Value.Texts;
        // An example date for the placeholder in the body text. The format "M" writes only the
        // month and the day in the device's language, such as "May 1" in US English, so the year
        // is not visible.
        var shutdownDate = new DateOnly(2030, 5, 1).ToString("M", Device.Culture);
        // Any key other than the header and the body gets the text of the link.
        return key switch
        {
            SunsetDialogLocalizationKeys.Header => texts.GetDefault(LocalizationKeys.Sunset_Phase1_Header),
            SunsetDialogLocalizationKeys.Body =>
                texts.GetBuilder(LocalizationKeys.Sunset_Phase1_Body).SetArgument("Phase2StartDate", shutdownDate).Get(),
            _ => texts.GetDefault(LocalizationKeys.Sunset_Phase1_LinkText),
        };
    }

    /// <summary>Shows the loading dialog for a few seconds. If another dialog is open, it appears afterwards.</summary>
    private void ShowLoading() => Dialogs.EnqueuePriority<LoadingDialog, Result>(NoOption.Default, onOpen: CloseLoadingLater);

    /// <summary>
    /// Called when the loading dialog opens, so Dialogs.Current is that dialog here. Reading it
    /// when the dialog is queued could yield another one that is still open.
    /// </summary>
    private void CloseLoadingLater()
    {
        // Remembered so that Close can tell whether the same dialog is still showing after the
        // delay.
        var loadingDialog = Dialogs.Current;
        ComplianceInvokingUtils.InvokeAfterSomeTime(Close, LoadingSeconds);

        void Close()
        {
            // Another dialog may have replaced the loading dialog.
            if (Dialogs.Current == loadingDialog)
            {
                Dialogs.Dismiss();
            }
        }
    }

    /// <summary>
    /// The objects that show the dialogs. They are separate from the game's own, so that the developer's choices do not affect the game.
    /// </summary>
    private sealed record DialogContext(DialogManager Dialogs, ILocalization Texts, PolicyChangeNotice Notice);

    /// <summary>
    /// Supplies the policy dialog with the texts of the H4 variant.
    /// </summary>
    private sealed class PolicyChangeNotice : TOSNoticeViewController
    {
        /// <summary>
        /// Keys that are not listed fall through to the text of the link.
        /// </summary>
        public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => Localization.GetDefault(key switch
        {
            PolicyChangeDialogLocalizationKeys.Header => LocalizationKeys.PolicyChange_H4_Header,
            PolicyChangeDialogLocalizationKeys.Subheader => LocalizationKeys.PolicyChange_H4_SubHeader,
            PolicyChangeDialogLocalizationKeys.Body => LocalizationKeys.PolicyChange_H4_Body,
            _ => LocalizationKeys.PolicyChange_H4_LinkText,
        });
    }
}
