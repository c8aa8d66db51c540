using Nexo;
using Outside;
using Outside.Consent;
using Outside.Firebase;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Firebase;
using Vrelworks.Framework.Services.Persistence;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>Shows the consent dialogs and tests what the player's choices allow third-party code to do.</summary>
internal sealed class ConsentsPage : DeveloperPage
{
    private static readonly CMPFeatures[] Features = [.. Enum.GetValues<CMPFeatures>().Where(static feature => feature != CMPFeatures.Unknown)];
    private int _feature;
    private bool _isAllowed = true;

    public override string Name => "Consents";

    private static IKRVNCoreComplianceService Core => ServiceLocator.Instance.GetService<IKRVNCoreComplianceService>();

    public override IEnumerable<SceneObject?> Build() => [.. BuildPlatform(), .. BuildIntegration(), .. BuildTracking(), .. BuildFirebase()];

    private static IEnumerable<SceneObject?> BuildPlatform()
    {
        if (PlatformServices.ConsentPlatform is not SimulatedConsentPlatform platform)
        {
            yield break;
        }

        yield return Ui.Heading("Consent platform");
        yield return Ui.Setting(
            "When the game starts it", Enum.GetNames<ConsentPlatformOutcome>(), (int)platform.Outcome, chosen => platform.Outcome = (ConsentPlatformOutcome)chosen);
        yield return Ui.Buttons(
            3,
            ("Its question", () => Leave(() => platform.ShowFirstLayer(static _ => { }))),
            ("Its choices", () => Leave(() => platform.ShowSecondLayer(static _ => { }))),
            ("Forget all", () => platform.ClearUserSession(static _ => DeveloperPanel.ShowMessage("The platform has forgotten the player."), DeveloperPanel.ShowMessage)));
    }

    private IEnumerable<SceneObject?> BuildIntegration()
    {
        yield return Ui.Heading("May a company's code start?");
        yield return Ui.Setting("Company", Array.ConvertAll(Features, static feature => $"{feature}"), _feature, chosen => _feature = chosen);
        yield return Ui.Buttons(1, ("Ask the consent platform", () => CheckConsent(ServiceUtils.LoadDependency<ICMPService, CMPService>())));
        yield return Ui.Setting("A scripted platform allows it", () => _isAllowed, isAllowed => _isAllowed = isAllowed);
        yield return Ui.Buttons(1, ("Ask the script", () => CheckConsent(new CMPService(
            new MockAdapter(
                MockOptions.Supports | MockOptions.ShouldInitialize,
                new FeatureAvailabilityData([new FeatureData(Features[_feature], _isAllowed, false, null, "script")])),
            ServiceLocator.Instance.GetService<IPersistencyService>()))));
    }

    private static IEnumerable<SceneObject?> BuildTracking()
    {
        var question = PlatformServices.TrackingPermission;
        yield return Ui.Heading("Tracking");
        yield return Ui.Setting("The phone wants its owner asked", () => question.IsRequired, isWanted => question.IsRequired = isWanted);
        yield return Ui.PlainText("Start the game again after a change.");
        yield return Ui.Setting("His answer", Enum.GetNames<TrackingPermissionStatus>(), (int)question.Status, chosen => question.Status = (TrackingPermissionStatus)chosen);
        yield return Ui.Buttons(
            3,
            ("Ask at the start", static () => Leave(static () => Core.ShowAppleAppTrackingTransparencyPopup(null))),
            ("Ask later", static () => Leave(static () =>
                Core.RequestUserConsentForAppleAppTrackingTransparency(new KRVNMockAppleTrackingOnboardingViewController(KRVNAppleTrackingOnboardingStatus.Ok)))),
            ("Settings", static () => Leave(static () => Core.OpenAppleAppTrackingTransparencyPreferencesInSettings())));
    }

    private static IEnumerable<SceneObject?> BuildFirebase()
    {
        if (PlatformServices.Firebase is not SimulatedFirebase firebase)
        {
            yield break;
        }

        yield return Ui.Heading("Firebase");
        yield return Ui.Setting(
            "What it finds on the phone",
            Enum.GetNames<FirebaseDependencyStatus>(),
            (int)firebase.DependencyStatus,
            chosen => firebase.DependencyStatus = (FirebaseDependencyStatus)chosen);
        yield return Ui.Buttons(3, ("Start it", static () => ServiceUtils.LoadDependency<IFirebaseService, FirebaseService>()));
        yield return Ui.LiveText(() => string.Join('\n', [
            .. firebase.Calls,
            ServiceLocator.Instance.HasService<IFirebaseService>() ? $"{ServiceLocator.Instance.GetService<IFirebaseService>().ServiceStatus}" : "Not started",
        ]));
    }

    private static void Leave(Action then)
    {
        DeveloperPanel.Close();
        then();
    }

    private void CheckConsent(ICMPService platform)
    {
        var integration = new TestIntegration(Features[_feature]);
        integration.SetCMPService(platform);
        if (!integration.WhenResolved(Tell))
        {
            DeveloperPanel.ShowMessage("That is not decided yet.");
        }

        integration.Initialize();
        platform.Initialize(null);

        void Tell() => DeveloperPanel.ShowMessage(integration.IsAccepted switch
        {
            true => $"{Features[_feature]} may start with the player's data.",
            false => $"{Features[_feature]} may not have the player's data.",
            null => "No law asks for the player's consent, so there is nothing to decide.",
        });
    }

    private sealed class TestIntegration(CMPFeatures feature) : ComplianceCMPIntegrationAbstract
    {
        public override CMPFeatures[] SubjectFeatures => [feature];
    }
}
