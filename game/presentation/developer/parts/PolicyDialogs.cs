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
    private const string Somebody = "anna@farm.example";
    private static readonly PallixUKAADCConfig Ages = PallixDataAbstract.FromAssigmentResult<PallixUKAADCConfig>(
        new PallixAssignment { Variables = new() { [PallixUKAADCConfig.KeyRanges] = "[[0,12],[13,15],[16,17],[18,null]]" } });

    private readonly Lazy<(DialogManager Dialogs, ILocalization Texts, PolicyNotice Notice)> _place = new(MakePlace);

    public IReadOnlyList<(string Name, Action Open)> All =>
    [
        ("Terms", () => Dialogs.EnqueueTOSDialog(false, Tell)),
        ("New terms", () => Dialogs.EnqueueTOSDialog(true, Tell)),
        ("Age", () => Dialogs.EnqueueAgeSelectionDialog(Ages, Tell, true)),
        ("Too young", () => Dialogs.EnqueueHardAgeGateDialog(
            Get<IUserService>().GetUserId(), new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds() + 10, Tell, true)),
        ("Consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, Tell, allowDeny: true)),
        ("Change consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, Tell, allowDeny: false)),
        ("Sale of data", () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Accept, Tell)),
        ("Videos", () => Dialogs.EnqueueVPPADialog(Tell)),
        ("Privacy menu", () => Dialogs.EnqueuePrivacySettingsDialog(true, true, ConsentStatus.NoResponse, Tell, true)),
        ("Access data", () => Dialogs.EnqueueShowPersonalDataDialog(false, Tell, Leave)),
        ("Its code", () => Dialogs.EnqueueShowPersonalDataConfirmationDialog(Somebody, false, Tell, Leave)),
        ("Data sent", () => Dialogs.EnqueueShowPersonalDataSuccessDialog(Leave)),
        ("Delete data", () => Dialogs.EnqueueDeletePersonalDataDialog(Tell, Leave)),
        ("Really delete", () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(Tell, Leave)),
        ("Data deleted", () => Dialogs.EnqueueDeletePersonalDataSuccessDialog(Leave)),
        ("New policy", () => Dialogs.EnqueuePolicyChangeDialog(_place.Value.Notice, null, null, Leave)),
        ("End of the game", () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(ReadSunset), Tell)),
        ("Error", () => Dialogs.EnqueueErrorDialog(ErrorType.Default, Leave)),
        ("No connection", () => Dialogs.EnqueueErrorDialog(ErrorType.ConnectionError, Leave)),
        ("Waiting", Wait),
    ];

    private static ComplianceServiceInternalProvider Services => new(
        null,
        Settings.GetInstance(),
        Get<IPersistencyService>(),
        Get<IUserService>(),
        GameServices.GetAnalytics(),
        Get<IKRVNCoreComplianceService>(),
        ServiceUtils.LoadDependency<ICMPService, CMPService>(),
        Get<IQidService>(),
        Get<IQApiService>(),
        Get<IQdkService>(),
        Get<IPallixPrefetchService>(),
        Instruments: null);

    private DialogManager Dialogs => _place.Value.Dialogs;

    /// <summary>Looks up the country and region of the player and shows them in the console.</summary>
    public void FindPlace()
    {
        var place = ComplianceFactory.CreatePreInitializationAdapter();
        place.SetPlatformLayer(ComplianceFactory.CreatePlatformLayer());
        place.SetServiceProvider(Services);
        place.WhenLocation(static location => DeveloperPanel.Say(
            location is { } known ? $"The player is in {known.CountryCode}, {known.Region}." : "Nobody knows where the player is."));
        place.Initialize(null);
    }

    private static T Get<T>() => ServiceLocator.Instance.GetService<T>();

    private static (DialogManager Dialogs, ILocalization Texts, PolicyNotice Notice) MakePlace()
    {
        var platform = ComplianceFactory.CreatePlatformLayer();
        platform.Initialize(Settings.GetInstance());
        var texts = new Localization(Services, platform);
        texts.Initialize(null);
        var dialogs = new DialogManager(texts, platform, ComplianceFactory.CreateAnalyticsBinding(GameServices.GetAnalytics()));
        dialogs.Initialize();
        var notice = new PolicyNotice();
        notice.Initialize(texts);
        return (dialogs, texts, notice);
    }

    private static void Tell<T>(T result) => DeveloperPanel.Say($"The dialog says {result}.");

    private static void Leave() => DeveloperPanel.Say("The dialog was left.");

    private string? ReadSunset(SunsetDialogLocalizationKeys key) => key switch
    {
        SunsetDialogLocalizationKeys.Header => _place.Value.Texts.GetDefault(LocalizationKeys.Sunset_Phase1_Header),
        SunsetDialogLocalizationKeys.Body => _place.Value.Texts.GetBuilder(LocalizationKeys.Sunset_Phase1_Body).SetArgument("Phase2StartDate", "May 1").Get(),
        _ => _place.Value.Texts.GetDefault(LocalizationKeys.Sunset_Phase1_LinkText),
    };

    private void Wait()
    {
        Dialogs.EnqueueLoading();
        ComplianceInvokingUtils.InvokeAfterSomeTime(Dialogs.Dismiss, 3);
    }

    private sealed class PolicyNotice : TOSNoticeViewController
    {
        public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => Localization.GetDefault(key switch
        {
            PolicyChangeDialogLocalizationKeys.Header => LocalizationKeys.PolicyChange_H4_Header,
            PolicyChangeDialogLocalizationKeys.Subheader => LocalizationKeys.PolicyChange_H4_SubHeader,
            PolicyChangeDialogLocalizationKeys.Body => LocalizationKeys.PolicyChange_H4_Body,
            _ => LocalizationKeys.PolicyChange_H4_LinkText,
        });
    }
}
