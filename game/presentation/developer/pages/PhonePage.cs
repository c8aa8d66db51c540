using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Notifications;
using Outside.Phone;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated phone on which the game runs.</summary>
internal sealed class PhonePage : DeveloperPage
{
    private const int Missing = 1;

    private static readonly (int Code, string Name)[] ServiceStates =
        [(0, "work"), (Missing, "are missing"), (2, "want an update"), (3, "are switched off"), (9, "are broken"), (16, "cannot be reached")];

    public override string Name => "Phone";

    public override IEnumerable<SceneObject?> Build()
    {
        var (phone, advertising) = (PlatformServices.Phone, PlatformServices.AdvertisingId);
        yield return Ui.Heading("Device");
        yield return Ui.Setting(
            "Model",
            [.. PhoneProfile.All.Select(static profile => profile.Model)],
            PhoneProfile.All.ToList().IndexOf(phone.Profile),
            chosen => phone.Profile = PhoneProfile.All[chosen]);
        yield return Ui.Setting("Languages", string.Join(',', phone.Locales), written => phone.Locales = written.Split(','), "de_AT,en_US");
        if (PlatformServices.Push is DesktopPushService push)
        {
            yield return Ui.Setting(
                "Google's services",
                [.. ServiceStates.Select(static state => state.Name)],
                Math.Max(0, Array.FindIndex(ServiceStates, state => state.Code == push.Availability)),
                chosen => (phone.HasPlayServices, push.Availability) = (ServiceStates[chosen].Code != Missing, ServiceStates[chosen].Code));
        }

        yield return Ui.Setting("The phone knows the currencies", () => phone.SupportsCurrencies, knows => phone.SupportsCurrencies = knows);
        yield return Ui.Plain("Much of the program asks for these only once, at its start. Start the game again to see them everywhere.");

        yield return Ui.Heading("Advertising id");
        yield return Ui.Live(() => advertising.Value);
        yield return Ui.Setting("The owner limits its use", () => advertising.IsTrackingLimited, isLimited => advertising.IsTrackingLimited = isLimited);
        yield return Ui.Setting("The phone tells it", () => advertising.IsResponding, isTold => advertising.IsResponding = isTold);
        yield return Ui.Actions(3, ("A new id", advertising.Reset));

        if (PlatformServices.AppSetId is DesktopAppSetId appSetId)
        {
            yield return Ui.Heading("App set id");
            yield return Ui.Live(() => appSetId.Value ?? $"{appSetId.State}");
            yield return Ui.Setting("A request ends as", Enum.GetNames<AppSetIdState>(), (int)appSetId.Outcome, chosen => appSetId.Outcome = (AppSetIdState)chosen);
        }

        yield return Ui.Heading("E-mail");
        yield return Ui.Actions(3, ("Letter box", static () =>
        {
            DeveloperPanel.Close();
            PlatformServices.Mailbox.Open();
        }));
    }
}
