using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Notifications;
using Outside.Phone;

namespace Vrelworks.Orchado;

/// <summary>Configures the simulated phone on which the game runs.</summary>
internal sealed class PhonePage : DeveloperPage
{
    private const int MissingServicesCode = 1;

    private static readonly (int Code, string Name)[] PlayServicesStates =
        [(0, "work"), (MissingServicesCode, "are missing"), (2, "want an update"), (3, "are switched off"), (9, "are broken"), (16, "cannot be reached")];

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
                [.. PlayServicesStates.Select(static state => state.Name)],
                Math.Max(0, Array.FindIndex(PlayServicesStates, state => state.Code == push.Availability)),
                chosen => (phone.HasPlayServices, push.Availability) = (PlayServicesStates[chosen].Code != MissingServicesCode, PlayServicesStates[chosen].Code));
        }

        yield return Ui.Setting("The phone knows the currencies", () => phone.SupportsCurrencies, knows => phone.SupportsCurrencies = knows);
        yield return Ui.PlainText("Much of the program asks for these only once, at its start. Start the game again to see them everywhere.");

        yield return Ui.Heading("Advertising id");
        yield return Ui.LiveText(() => advertising.Value);
        yield return Ui.Setting("The owner limits its use", () => advertising.IsTrackingLimited, isLimited => advertising.IsTrackingLimited = isLimited);
        yield return Ui.Setting("The phone tells it", () => advertising.IsResponding, isTold => advertising.IsResponding = isTold);
        yield return Ui.Buttons(3, ("A new id", advertising.Reset));

        if (PlatformServices.AppSetId is DesktopAppSetId appSetId)
        {
            yield return Ui.Heading("App set id");
            yield return Ui.LiveText(() => appSetId.Value ?? $"{appSetId.State}");
            yield return Ui.Setting("A request ends as", Enum.GetNames<AppSetIdState>(), (int)appSetId.Outcome, chosen => appSetId.Outcome = (AppSetIdState)chosen);
        }

        yield return Ui.Heading("E-mail");
        yield return Ui.Buttons(3, ("Letter box", static () =>
        {
            DeveloperPanel.Close();
            PlatformServices.Mailbox.Open();
        }));
    }
}
