/*
 * Edits the simulated phone through the objects that PlatformServices exposes. Build joins four
 * sections in a fixed order, and each section reads the current values and writes changes straight
 * back, so the page keeps no state of its own. Controls that need a desktop implementation, such
 * as those for Google services and the app set ID, appear only if that implementation is in use.
 */
using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Notifications;
using Outside.Phone;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated phone that the game runs on.</summary>
internal sealed class PhonePage : DeveloperPage
{
    /// <summary>
    /// Shared by the table and SetPlayServicesState, which compares against it to decide whether
    /// the phone has Google services at all.
    /// </summary>
    private const int MissingServicesCode = 1;

    /// <summary>The states of Google Play services, with the codes that Android returns for them.</summary>
    private static readonly (int Code, string Name)[] PlayServicesStates =
        [(0, "available"), (MissingServicesCode, "missing"), (2, "outdated"), (3, "disabled"), (9, "invalid"), (16, "unreachable")];

    public override string Name => "Phone";

    public override IEnumerable<SceneObject?> Build() =>
        [.. BuildDeviceSettings(), .. BuildAdvertisingIdSettings(), .. BuildAppSetIdSettings(), .. BuildMailboxSettings()];

    private static IEnumerable<SceneObject?> BuildDeviceSettings()
    {
        var phone = PlatformServices.Phone;
        yield return Ui.Heading("Device");
        // The names are listed in the order of PhoneProfile.All, so the chosen index can be used
        // to look up the profile directly.
        yield return Ui.Setting(
            "Model",
            [.. PhoneProfile.All.Select(static profile => profile.Model)],
            PhoneProfile.All.ToList().IndexOf(phone.Profile),
            index => phone.Profile = PhoneProfile.All[index]);
        // The text is split at commas only: "de_AT,en_US" gives two locales, and a space after a
        // comma would become part of the second.
        yield return Ui.Setting("Languages", string.Join(',', phone.Locales), locales => phone.Locales = locales.Split(','), "de_AT,en_US");
        if (PlatformServices.Push is DesktopPushService pushService)
        {
            // Translates the code to a position in the table, for example 9 to 4. An unlisted code
            // gives -1, which Math.Max turns into 0, so the first state is shown.
            var stateIndex = Array.FindIndex(PlayServicesStates, state => state.Code == pushService.Availability);
            yield return Ui.Setting(
                "Google services", [.. PlayServicesStates.Select(static state => state.Name)], Math.Max(0, stateIndex), SetPlayServicesState);

            void SetPlayServicesState(int index)
            {
                // Positions and codes differ from the fifth entry on: index 5 stands for code 16.
                // The phone and the push service are updated together so that they agree on
                // whether the services exist.
                var code = PlayServicesStates[index].Code;
                phone.HasPlayServices = code != MissingServicesCode;
                pushService.Availability = code;
            }
        }

        yield return Ui.Setting(
            "The phone supports currencies", () => phone.SupportsCurrencies, isSupported => phone.SupportsCurrencies = isSupported);
        yield return Ui.PlainText("Many parts of the program read these settings only at the start. Restart the game to apply them everywhere.");
    }

    private static IEnumerable<SceneObject?> BuildAdvertisingIdSettings()
    {
        var advertisingId = PlatformServices.AdvertisingId;
        yield return Ui.Heading("Advertising ID");
        yield return Ui.LiveText(() => advertisingId.Value);
        yield return Ui.Setting(
            "Ad tracking is limited", () => advertisingId.IsTrackingLimited, isLimited => advertisingId.IsTrackingLimited = isLimited);
        yield return Ui.Setting(
            "The phone returns the ID", () => advertisingId.IsResponding, isResponding => advertisingId.IsResponding = isResponding);
        yield return Ui.Buttons(columnCount: 3, ("Reset the ID", advertisingId.Reset));
    }

    private static IEnumerable<SceneObject?> BuildAppSetIdSettings()
    {
        // Without the desktop implementation, the section yields nothing, not even its heading.
        if (PlatformServices.AppSetId is not DesktopAppSetId appSetId)
        {
            yield break;
        }

        yield return Ui.Heading("App set ID");
        // When there is no value, the state is shown in its place.
        yield return Ui.LiveText(() => appSetId.Value ?? $"{appSetId.State}");
        // The casts treat the position in the list as the enum's value, which requires the values
        // of AppSetIdState to run from 0 without gaps.
        yield return Ui.Setting(
            "Result of a request", Enum.GetNames<AppSetIdState>(), (int)appSetId.Outcome, index => appSetId.Outcome = (AppSetIdState)index);
    }

    private static IEnumerable<SceneObject?> BuildMailboxSettings()
    {
        yield return Ui.Heading("E-mail");
        yield return Ui.Buttons(
            columnCount: 3, ("Open the mailbox", static () => CloseConsoleAndRun(static () => PlatformServices.Mailbox.Open())));
    }
}
