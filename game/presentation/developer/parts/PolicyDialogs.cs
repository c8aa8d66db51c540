using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>Each dialog about policies, to look at: what is answered has no effect.</summary>
internal sealed class PolicyDialogs
{
    private const string Somebody = "anna@farm.example";
    private static readonly string[] Ages = ["0-12", "13-15", "16-17", "18+"];
    private readonly Lazy<(DialogManager Dialogs, ILocalization Texts)> _place = new(MakePlace);

    public IReadOnlyList<(string Name, Action Open)> All =>
    [
        ("Terms", () => Dialogs.EnqueueTOSDialog(false, Tell)),
        ("New terms", () => Dialogs.EnqueueTOSDialog(true, Tell)),
        ("Age", () => Dialogs.EnqueueAgeSelectionDialog(Ages, Tell, true)),
        ("Too young", () => Dialogs.EnqueueHardAgeGateDialog(new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds() + 10, Tell, true)),
        ("Consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, Tell, allowDeny: true)),
        ("Change consent", () => Dialogs.EnqueueGDPRDialog(ConsentStatus.Accept, Tell, allowDeny: false)),
        ("Sale of data", () => Dialogs.EnqueueCCPAConsentDialog(ConsentStatus.Accept, Tell)),
        ("Videos", () => Dialogs.EnqueueVPPADialog(Tell)),
        ("Privacy menu", () => Dialogs.EnqueuePrivacySettingsDialog(true, true, Tell, true)),
        ("Access data", () => Dialogs.EnqueueShowPersonalDataDialog(Tell, Leave)),
        ("Its code", () => Dialogs.EnqueueShowPersonalDataConfirmationDialog(Somebody, Tell, Leave)),
        ("Data sent", () => Dialogs.EnqueueShowPersonalDataSuccessDialog(Leave)),
        ("Delete data", () => Dialogs.EnqueueDeletePersonalDataDialog(Tell, Leave)),
        ("Really delete", () => Dialogs.EnqueueDeletePersonalDataConfirmationDialog(Tell, Leave)),
        ("Data deleted", () => Dialogs.EnqueueDeletePersonalDataSuccessDialog(Leave)),
        ("New policy", () => Dialogs.EnqueuePolicyChangeDialog(ReadPolicy, null, null, Leave)),
        ("End of the game", () => Dialogs.Enqueue<SunsetDialog, Result>(new SunsetDialogOptions(ReadSunset), Tell)),
        ("Error", () => Dialogs.EnqueueErrorDialog(ErrorType.Default, Leave)),
        ("No connection", () => Dialogs.EnqueueErrorDialog(ErrorType.ConnectionError, Leave)),
        ("Waiting", Wait),
    ];

    private DialogManager Dialogs => _place.Value.Dialogs;

    /// <summary>Looks up where the player is, as policies did that went by place.</summary>
    public void FindPlace()
    {
        var place = ComplianceFactory.CreatePreInitializationAdapter();
        place.SetPlatformLayer(ComplianceFactory.CreatePlatformLayer());
        place.SetServiceProvider(new ComplianceServiceInternalProvider
        {
            Context = Settings.GetInstance(),
            Persistency = Get<IPersistencyService>(),
            User = Get<IUserService>(),
            Analytics = GameServices.GetAnalytics(),
            CoreCompliance = Get<IKRVNCoreComplianceService>(),
            CMPService = ServiceUtils.LoadDependency<ICMPService, CMPService>(),
            QidService = Get<IQidService>(),
            QApiService = Get<IQApiService>(),
            QdkService = Get<IQdkService>(),
            PallixPrefetchService = Get<IPallixPrefetchService>(),
        });
        place.WhenLocation(static location => DeveloperPanel.Say(
            location is { } known ? $"The player is in {known.CountryCode}, {known.Region}." : "Nobody knows where the player is."));
        place.Initialize(null);
    }

    private static T Get<T>() => ServiceLocator.Instance.GetService<T>();

    private static (DialogManager Dialogs, ILocalization Texts) MakePlace()
    {
        var platform = ComplianceFactory.CreatePlatformLayer();
        platform.Initialize(Settings.GetInstance());
        var texts = new Localization(Get<IPersistencyService>(), Get<IUserService>(), platform);
        texts.Initialize(null);
        var dialogs = new DialogManager(texts, platform, ComplianceFactory.CreateAnalyticsBinding(GameServices.GetAnalytics()));
        dialogs.Initialize();
        return (dialogs, texts);
    }

    private static void Tell<T>(T result) => DeveloperPanel.Say($"The dialog says {result}.");

    private static void Leave() => DeveloperPanel.Say("The dialog was left.");

    private string? ReadPolicy(PolicyChangeDialogLocalizationKeys key) => _place.Value.Texts.GetDefault(key switch
    {
        PolicyChangeDialogLocalizationKeys.Header => LocalizationKeys.PolicyChange_H4_Header,
        PolicyChangeDialogLocalizationKeys.Subheader => LocalizationKeys.PolicyChange_H4_SubHeader,
        PolicyChangeDialogLocalizationKeys.Body => LocalizationKeys.PolicyChange_H4_Body,
        _ => LocalizationKeys.PolicyChange_H4_LinkText,
    });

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
}
