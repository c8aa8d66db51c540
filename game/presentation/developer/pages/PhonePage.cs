using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Phone;

namespace Vrelworks.Orchado;

/// <summary>The phone that the game believes to run on.</summary>
internal sealed class PhonePage : DeveloperPage
{
    public override string Name => "Phone";

    public override IEnumerable<SceneObject?> Build()
    {
        var (phone, advertising) = (Surroundings.Phone, Surroundings.AdvertisingId);
        yield return Ui.Heading("Device");
        yield return Ui.Setting(
            "Model",
            [.. PhoneProfile.All.Select(static profile => profile.Model)],
            PhoneProfile.All.ToList().IndexOf(phone.Profile),
            chosen => phone.Profile = PhoneProfile.All[chosen]);
        yield return Ui.Setting("Languages", string.Join(',', phone.Locales), written => phone.Locales = written.Split(','), "de_AT,en_US");
        yield return Ui.Setting("Google's services are installed", () => phone.HasPlayServices, isThere => phone.HasPlayServices = isThere);
        yield return Ui.Setting("The phone knows the currencies", () => phone.KnowsCurrencies, knows => phone.KnowsCurrencies = knows);
        yield return Ui.Plain("Much of the program asks for these only once, at its start. Start the game again to see them everywhere.");

        yield return Ui.Heading("Advertising id");
        yield return Ui.Live(() => advertising.Value);
        yield return Ui.Setting("The owner limits its use", () => advertising.IsTrackingLimited, isLimited => advertising.IsTrackingLimited = isLimited);
        yield return Ui.Setting("The phone tells it", () => advertising.IsAnswering, isTold => advertising.IsAnswering = isTold);
        yield return Ui.Actions(3, ("A new id", advertising.Renew));

        if (Surroundings.AppSetId is DesktopAppSetId appSetId)
        {
            yield return Ui.Heading("App set id");
            yield return Ui.Live(() => appSetId.Value ?? $"{appSetId.State}");
            yield return Ui.Setting("A request ends as", Enum.GetNames<AppSetIdState>(), (int)appSetId.Outcome, chosen => appSetId.Outcome = (AppSetIdState)chosen);
        }

        yield return Ui.Heading("E-mail");
        yield return Ui.Actions(3, ("Letter box", static () =>
        {
            DeveloperPanel.Close();
            Surroundings.Mailbox.Open();
        }));
    }
}
