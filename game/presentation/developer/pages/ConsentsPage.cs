/*
 * Builds a console page whose controls change the simulated consent platform, tracking permission
 * and Firebase, or run the game's own compliance and Firebase services against them. Build joins
 * four sections, and the ones for the consent platform and Firebase stay empty unless the
 * simulated implementation is in use. The section that checks a company keeps the selected feature
 * and the mock platform's answer in fields. Both of its buttons end in CheckConsent, which waits
 * for the decision through a test integration and shows it as a message.
 */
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
    /// <summary>
    /// The order of this array is the order of the choices on the page, so _featureIndex is a
    /// position in this array and not the numeric value of a feature.
    /// </summary>
    private static readonly CMPFeatures[] Features = [.. Enum.GetValues<CMPFeatures>().Where(static feature => feature != CMPFeatures.Unknown)];
    private int _featureIndex;
    private bool _isAllowedByMock = true;

    public override string Name => "Consents";

    private static IKRVNCoreComplianceService Compliance => ServiceLocator.Instance.GetService<IKRVNCoreComplianceService>();

    /// <summary>
    /// The collection expression runs all four iterators at once, so values passed directly are
    /// read when the page is built. Only those passed as functions can be read again later.
    /// </summary>
    public override IEnumerable<SceneObject?> Build() =>
        [.. BuildConsentPlatformSettings(), .. BuildIntegrationSettings(), .. BuildTrackingSettings(), .. BuildFirebaseSettings()];

    private static IEnumerable<SceneObject?> BuildConsentPlatformSettings()
    {
        // The controls below need members of the simulated type. With any other platform the whole
        // section is left out, including its heading.
        if (PlatformServices.ConsentPlatform is not SimulatedConsentPlatform platform)
        {
            yield break;
        }

        // The position of a caption is cast to ConsentPlatformOutcome and back, so the captions
        // must follow the numeric order of that enum. Choosing "Failed", for example, stores the
        // value 1.
        string[] outcomeCaptions = ["Ready", "Failed", "No response"];
        yield return Ui.Heading("Consent platform");
        yield return Ui.Setting(
            "Result of the next start",
            outcomeCaptions,
            (int)platform.Outcome,
            index => platform.Outcome = (ConsentPlatformOutcome)index);
        // Deleting the session opens no dialog, so the console stays open, and both of its
        // callbacks report through ShowMessage.
        yield return Ui.Buttons(
            columnCount: 3,
            ("Show first layer", () => CloseConsoleAndRun(() => platform.ShowFirstLayer(static _ => { }))),
            ("Show second layer", () => CloseConsoleAndRun(() => platform.ShowSecondLayer(static _ => { }))),
            ("Delete the session", () => platform.ClearUserSession(
                static _ => DeveloperPanel.ShowMessage("The consent platform has deleted the player's session."), DeveloperPanel.ShowMessage)));
    }

    private IEnumerable<SceneObject?> BuildIntegrationSettings()
    {
        yield return Ui.Heading("Can a company's code start?");
        yield return Ui.Setting("Company", Array.ConvertAll(Features, static feature => $"{feature}"), _featureIndex, index => _featureIndex = index);
        // The service is requested when the button is pressed, so building the page does not load
        // it.
        yield return Ui.Buttons(
            columnCount: 1,
            ("Check with the consent platform", () => CheckConsent(ServiceUtils.LoadDependency<ICMPService, CMPService>())));
        yield return Ui.Setting("The mock platform allows it", () => _isAllowedByMock, isAllowed => _isAllowedByMock = isAllowed);
        yield return Ui.Buttons(columnCount: 1, ("Check with the mock platform", () => CheckConsent(CreateMockPlatform())));
    }

    /// <summary>
    /// Creates a separate service for each press, so a changed answer or feature takes effect at
    /// the next check. The mock data has a single entry for the selected feature, the same one that
    /// CheckConsent asks about. The service works with the game's registered persistency service,
    /// not with a storage of its own.
    /// </summary>
    private CMPService CreateMockPlatform()
    {
        var feature = new FeatureData(Features[_featureIndex], _isAllowedByMock, false, null, "script");
        var adapter = new MockAdapter(MockOptions.Supports | MockOptions.ShouldInitialize, new FeatureAvailabilityData([feature]));
        return new CMPService(adapter, ServiceLocator.Instance.GetService<IPersistencyService>());
    }

    private static IEnumerable<SceneObject?> BuildTrackingSettings()
    {
        var permission = PlatformServices.TrackingPermission;
        yield return Ui.Heading("Tracking permission");
        yield return Ui.Setting("The phone requires permission", () => permission.IsRequired, isRequired => permission.IsRequired = isRequired);
        yield return Ui.PlainText("Restart the game after a change.");
        // GetNames sorts the names by their numeric values. The casts between index and status
        // therefore hold only while the values of the enum start at 0 and have no gaps.
        yield return Ui.Setting(
            "Status",
            Enum.GetNames<TrackingPermissionStatus>(),
            (int)permission.Status,
            index => permission.Status = (TrackingPermissionStatus)index);
        yield return Ui.Buttons(
            columnCount: 3,
            ("Request at the start", static () => CloseConsoleAndRun(static () => Compliance.ShowAppleAppTrackingTransparencyPopup(null))),
            ("Request later", static () => CloseConsoleAndRun(static () =>
                Compliance.RequestUserConsentForAppleAppTrackingTransparency(
                    new KRVNMockAppleTrackingOnboardingViewController(KRVNAppleTrackingOnboardingStatus.Ok)))),
            ("Open the settings", static () => CloseConsoleAndRun(static () => Compliance.OpenAppleAppTrackingTransparencyPreferencesInSettings())));
    }

    private static IEnumerable<SceneObject?> BuildFirebaseSettings()
    {
        if (PlatformServices.Firebase is not SimulatedFirebase firebase)
        {
            yield break;
        }

        yield return Ui.Heading("Firebase");
        yield return Ui.Setting(
            "Dependency status",
            Enum.GetNames<FirebaseDependencyStatus>(),
            (int)firebase.DependencyStatus,
            index => firebase.DependencyStatus = (FirebaseDependencyStatus)index);
        yield return Ui.Buttons(
            columnCount: 3, ("Start Firebase", static () => ServiceUtils.LoadDependency<IFirebaseService, FirebaseService>()));
        // The function reads the calls and the status anew each time, so the effect of starting
        // Firebase can appear without a rebuild. The status is the last line, below the recorded
        // calls.
        yield return Ui.LiveText(() => string.Join('\n', [.. firebase.Calls, DescribeFirebaseStatus()]));
    }

    /// <summary>
    /// Asks HasService first, so that the text can also be created before the service exists.
    /// </summary>
    private static string DescribeFirebaseStatus() => ServiceLocator.Instance.HasService<IFirebaseService>()
        ? $"{ServiceLocator.Instance.GetService<IFirebaseService>().ServiceStatus}"
        : "Not started";

    /// <summary>Shows whether the player's consent allows the SDK of the selected company to start.</summary>
    private void CheckConsent(ICMPService platform)
    {
        // The local copy keeps the message about the feature that was checked, even if the
        // developer selects another one before the platform decides.
        var feature = Features[_featureIndex];
        var integration = new TestIntegration(feature);
        integration.SetCMPService(platform);

        // As soon as the platform has decided, the result replaces this message.
        DeveloperPanel.ShowMessage("The consent platform has not decided yet.");
        // The callback is registered before the integration and the platform are initialized, so
        // that a decision made during initialization is reported too.
        integration.WhenResolved(ShowResult);
        integration.Initialize();
        platform.Initialize(null);

        void ShowResult() => DeveloperPanel.ShowMessage(integration.IsAccepted switch
        {
            true => $"{feature} may use the player's data.",
            false => $"{feature} must not use the player's data.",
            null => "No law requires the player's consent, so there is nothing to decide.",
        });
    }

    /// <summary>
    /// Names the selected feature as its only subject, so the check concerns that feature alone.
    /// </summary>
    private sealed class TestIntegration(CMPFeatures feature) : ComplianceCMPIntegrationAbstract
    {
        public override CMPFeatures[] SubjectFeatures => [feature];
    }
}
